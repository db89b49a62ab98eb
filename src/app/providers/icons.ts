import { iconsByName } from './internals';

/**
 * Registers icons, so that `<ion-icon name="close">` finds them:
 *
 *     import close from '@icons/close.svg';
 *     addIcons({ close });
 */
export function addIcons(icons: Record<string, string>) {
  for (const [name, svg] of Object.entries(icons))
    iconsByName.set(name.replace(/[A-Z]/g, '-$&').toLowerCase(), `data:image/svg+xml;utf8,${svg}`);
}
