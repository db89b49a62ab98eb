import { DRAINS } from './drains';
import { FOOTPATHS } from './foot-paths';
import { MEDIANS } from './medians';
import { PLANTATIONS } from './plantation';
import type { AssetKind } from './shown/asset-kind';
import { STREET_LIGHTS } from './street-lights';
import { UNDERGROUND_DRAINS } from './underground-drains';

/** All kinds of assets along the roads, in the order of their cards. */
export const ASSET_KINDS: readonly AssetKind[] = [
  MEDIANS,
  FOOTPATHS,
  DRAINS,
  UNDERGROUND_DRAINS,
  STREET_LIGHTS,
  PLANTATIONS,
];
