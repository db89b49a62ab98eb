import { addIcons } from '@app/providers/icons';
import layersOutline from '@icons/layers-outline.svg';
import trashOutline from '@icons/trash-outline.svg';
import waterOutline from '@icons/water-outline.svg';

addIcons({ layersOutline, trashOutline, waterOutline });

const ICONS_BY_CATEGORY: Record<number, string> = {
  1: 'trash-outline',
  2: 'layers-outline',
  3: 'water-outline',
};

/** Returns the icon for solid, old or liquid waste. */
export const iconOf = ({ plnt_ctgry_id }: { plnt_ctgry_id?: number }) =>
  ICONS_BY_CATEGORY[plnt_ctgry_id ?? 0];
