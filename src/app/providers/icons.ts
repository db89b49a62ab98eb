import { addIcons as addAddresses } from 'ionicons';

/** Makes icons known by their names: `import close from '@icons/close.svg'; addIcons({ close });` */
export function addIcons(icons: Record<string, string>) {
  const addresses = Object.entries(icons).map(([name, svg]) => [name, `data:image/svg+xml;utf8,${svg}`]);
  addAddresses(Object.fromEntries(addresses));
}
