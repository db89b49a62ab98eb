import { DRAINS } from './drains';
import { FOOTPATHS } from './foot-paths';
import { MEDIANS } from './medians';
import { PLANTATIONS } from './plantation';
import type { AssetKind } from './shown/asset-kind';
import { STREET_LIGHTS } from './street-lights';
import { UNDERGROUND_DRAINS } from './underground-drains';

/** What stands along the roads, in the order of the programme's first screen. */
export const ASSETS: readonly AssetKind[] = [
  MEDIANS,
  FOOTPATHS,
  DRAINS,
  UNDERGROUND_DRAINS,
  STREET_LIGHTS,
  PLANTATIONS,
];
