import { Component } from '@angular/core';
import { CapitalWorkComponent } from './shown/capital-work.component';
import type { AssetField, AssetKind } from './shown/asset-kind';
import { AssetRoadsComponent } from './shown/asset-roads.component';
import {
  BEFORE,
  DRAIN_HOUSES,
  DRAIN_ID,
  DRAIN_MARKS,
  ENDS,
  LONG_SLOPE,
  SENT_DRAIN,
  STARTS_HERE,
  stretch,
} from './shown/shapes';

const FLOW: readonly AssetField[] = [STARTS_HERE, LONG_SLOPE];
const FIELDS: readonly AssetField[] = [
  ...DRAIN_MARKS.fields,
  { key: 'dia_of_pipe', label: 'Diameter of pipe(m)', kind: 'number' },
  { key: 'mn_hls_dpth', label: 'Man holes depth(m)', placeholder: 'Man hole depth(m)', kind: 'number' },
  { key: 'mn_hls_ct', label: 'Man holes count(m)', placeholder: 'Man hole count', kind: 'count' },
  { key: 'invrt_lvl_of_pipe', label: 'Invert level of pipe(m)', kind: 'number', min: -Infinity },
  ...FLOW,
  { key: 'per_of_UG_rd', label: 'Percentage of underground road', kind: 'box', when: () => false },
];

export const UNDERGROUND_DRAINS: AssetKind = {
  title: 'Underground drains',
  one: 'underground drain',
  rte: 'ugd',
  infra_ctgry_id: 3,
  routes: { roads: 'ugd', add: 'ugd', change: 'ugd' },
  figures: {
    rd_ct: 'Total number of roads',
    udg_ct: 'Total number of Underground drains',
    drn_rd_ct: 'Total number of roads having UG drains',
    p_wr_ct: 'No.of Underground drains in works',
    c_wr_ct: 'No.of repaired Underground drains',
  },
  roadFigures: {
    udg_ct: 'Total Underground drains',
    p_wr_ct: 'Repair in progress',
    c_wr_ct: 'Repair completed',
  },
  having: 'Roads having drains',
  workCount: 'No.of streetlights',
  going: 'In progress',
  id: 'rd_drn_id',
  card: [
    { key: 'rd_drn_id', label: '#Drain ID' },
    { key: 'dia_of_pipe', label: '#Diameter of pipe' },
    { key: 'mn_hls_dpth', label: '#Man hole depth' },
  ],
  ends: ENDS,
  fields: FIELDS,
  rows: [DRAIN_ID, DRAIN_HOUSES, ...FIELDS],
  repairRows: [DRAIN_ID, ...FIELDS],
  newFields: [
    ...DRAIN_MARKS.newFields,
    { key: 'dia_of_pipe', label: 'Diameter of pipe(m)', kind: 'number' },
    { key: 'mn_hls_dpth', label: 'Man hole depth(m)', kind: 'number' },
    { key: 'mn_hls_ct', label: 'Man hole count', kind: 'count' },
    { key: 'invrt_lvl_of_pipe', label: 'Invert level of pipe(m)', kind: 'number', min: -Infinity },
    ...FLOW,
  ],
  begins: { drn_type_id: 3 },
  sent: {
    ...SENT_DRAIN,
    drn_type_id: { add: 'drn_typ_id', repair: 'drn_typ' },
    dia_of_pipe: { add: 'dia_of_pipe', change: 'e_dia_of_pipe', repair: 'dia_of_pipe' },
    mn_hls_dpth: { add: 'mn_hls_dpth', change: 'e_mn_hls_dpth', repair: 'mn_hls_dpth' },
    mn_hls_ct: { add: 'mn_hls_ct', change: 'e_mn_hls_ct', repair: 'mn_hls_ct' },
    invrt_lvl_of_pipe: {
      add: 'invrt_lvl_of_pipe',
      change: 'e_invrt_lvl_of_pipe',
      repair: 'invrt_lvl_of_pipe',
    },
    per_of_UG_rd: { add: 'perUGinin', change: 'e_perUGinin', repair: 'perUGinin' },
  },
  addsToWorks: true,
  repairPhotos: BEFORE,
  work: {
    path: 'addugds',
    ...stretch(
      { key: 'strt_lnd', label: 'Start land mark' },
      { key: 'end_lnd', label: 'End land mark' },
      { key: 'dia_of_pipe', label: 'Diameter of pipe(m)', kind: 'number' },
      { key: 'mn_hls_dpth', label: 'Machine holes depth(m)', kind: 'number' },
      { key: 'mn_hls_ct', label: 'Machine holes count(m)', kind: 'count' },
      { key: 'invrt_lvl_of_pipe', label: 'Invert level of pipe(m)', kind: 'number', min: -Infinity },
      ...FLOW,
      { key: 'per_of_UG_rd', label: 'Percentage of underground road', kind: 'box' },
    ),
    houses: true,
    flags: { drnstrtid: 'drn_strtng_frm_ths_rd', lngslpid: 'lng_slp_in', per_of_UG_rdid: 'per_of_UG_rd' },
  },
  says: {
    add: 'Add underground drain',
    added: 'Underground Drain added successfully',
    changed: 'Underground drain Updated successfully',
    deleted: 'underground drain deleted successfully',
    repaired: 'Undergrounddrain sent for work',
  },
};

@Component({
  selector: 'app-underground-drains',
  imports: [AssetRoadsComponent],
  template: '<app-asset-roads [assets]="its" />',
})
export class UndergroundDrainsComponent {
  protected readonly its = UNDERGROUND_DRAINS;
}

@Component({
  selector: 'app-add-underground-drains',
  imports: [CapitalWorkComponent],
  template: '<app-capital-work [assets]="its" />',
})
export class AddUndergroundDrainsComponent {
  protected readonly its = UNDERGROUND_DRAINS;
}
