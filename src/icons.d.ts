declare module '@icons/*' {
  const svg: string;
  export default svg;
}

declare module '@ionic/core/components/ion-icon.js' {
  export function defineCustomElement(): void;
}
