import { Component } from '@angular/core';
import { CapitalWorkComponent } from './shown/capital-work.component';
import type { AssetField, AssetKind } from './shown/asset-kind';
import { AssetRoadsComponent } from './shown/asset-roads.component';
import {
  ALONG,
  BEFORE,
  DRAIN_HOUSES,
  DRAIN_ID,
  DRAIN_MARKS,
  END,
  LONG_SLOPE,
  SENT_DRAIN,
  START,
  STARTS_HERE,
  stretch,
} from './shown/shapes';

const PRIORITY: AssetField = { key: 'prty_in', label: 'Priority/Non-priority', kind: 'box' };
const TYPE: AssetField = {
  key: 'drn_type_id',
  label: 'Drain type Name',
  asked: 'Drain type',
  placeholder: 'Select Drain type',
  kind: 'choice',
};
const FIELDS: readonly AssetField[] = [
  ...DRAIN_MARKS.fields,
  { key: 'lngth_ct', label: 'Drain Length', placeholder: 'Length', kind: 'number' },
  { key: 'wdth_ct', label: 'Drain Width', placeholder: 'Width', kind: 'number' },
  { key: 'dpth_ct', label: 'Drain Depth', placeholder: 'Depth', kind: 'number' },
  STARTS_HERE,
  LONG_SLOPE,
  PRIORITY,
];

export const DRAINS: AssetKind = {
  title: 'Drains',
  one: 'drain',
  rte: 'drains',
  infra_ctgry_id: 2,
  routes: { roads: 'drains', add: 'drains', change: 'drains' },
  figures: {
    rd_ct: 'Total number of roads',
    drn_rd_ct: 'Roads having drains',
    prty_ct: 'Priority drains',
    st_ct: 'Total number of Drains',
    p_wr_ct: 'No.of Drains in works',
    c_wr_ct: 'No.of repaired Drains',
    opn_ct: 'Open Drains',
    opn_p_wr_ct: 'Open Drains in works',
    opn_c_wr_ct: 'Repaired Open Drains',
    cvrd_ct: 'Covered Drains',
    clsd_p_wr_ct: 'Covered Drains in works',
    clsd_c_wr_ct: 'Repaired Covered Drains',
  },
  roadFigures: {
    opn_ct: 'Total\nOpen Drains',
    opn_p_wr_ct: 'Open drains Repair\ninprogress',
    opn_c_wr_ct: 'Open drains Repair\ncompleted',
    cvrd_ct: 'Total\nCovered Drains',
    clsd_p_wr_ct: 'Covered Drains Repair\ninprogress',
    clsd_c_wr_ct: 'Covered Drains Repair\ncompleted',
  },
  having: 'Roads having drains',
  workCount: 'No.of Drains',
  id: 'rd_drn_id',
  card: [
    { key: 'rd_drn_id', label: '#Drain ID' },
    { key: 'lngth_ct', label: '#Drain length' },
    { key: 'wdth_ct', label: '#Drain width' },
    { key: 'dpth_ct', label: '#Drain depth' },
  ],
  ends: [START, { ...END, title: START.title }],
  list: { key: 'drn_type_id', rte: 'wrkmnt/drns/typs', id: 'drn_type_id', name: 'drn_typ_nm', silent: true },
  fields: [TYPE, ...FIELDS],
  rows: [DRAIN_ID, TYPE, DRAIN_HOUSES, ...FIELDS],
  newFields: [
    ...DRAIN_MARKS.newFields,
    TYPE,
    { key: 'lngth_ct', label: 'Length(m)', kind: 'number' },
    { key: 'wdth_ct', label: 'Width(m)', kind: 'number' },
    { key: 'dpth_ct', label: 'Depth(m)', kind: 'number' },
    LONG_SLOPE,
    STARTS_HERE,
    PRIORITY,
  ],
  sent: {
    ...SENT_DRAIN,
    drn_type_id: { add: 'drn_typeslctdid', change: 'e_drn_typeslctdid', repair: 'drn_typ' },
    lngth_ct: { add: 'lngth_ct', change: 'e_lngth_ct', repair: 'lngth_ct' },
    wdth_ct: { add: 'wdth_ct', change: 'e_wdth_ct', repair: 'wdth_ct' },
    dpth_ct: { add: 'hght_ct', change: 'e_hght_ct', repair: 'hght_ct' },
    prty_in: { add: 'priorityin', change: 'e_priorityin', repair: 'priorityin' },
  },
  repairPhotos: BEFORE,
  work: {
    path: 'adddrains',
    ...stretch(
      ...ALONG,
      { key: 'lngth_ct', label: 'Length of drain(m)', kind: 'number' },
      { key: 'wdth_ct', label: 'Width of drain(m)', kind: 'number' },
      { key: 'dpth_ct', label: 'Depth of drain(m)', kind: 'number' },
      LONG_SLOPE,
      STARTS_HERE,
      PRIORITY,
    ),
    houses: true,
    flags: { drnstrtid: 'drn_strtng_frm_ths_rd', lngslpid: 'lng_slp_in', prty_inid: 'prty_in' },
  },
  says: {
    add: 'Add drain',
    added: 'Drain added successful',
    changed: 'Drain Updated successfully',
    deleted: 'drains deleted successfully',
    repaired: 'Drain sent for work',
  },
};

@Component({
  selector: 'app-drains',
  imports: [AssetRoadsComponent],
  template: '<app-asset-roads [assets]="its" />',
})
export class DrainsComponent {
  protected readonly its = DRAINS;
}

@Component({
  selector: 'app-add-drains',
  imports: [CapitalWorkComponent],
  template: '<app-capital-work [assets]="its" />',
})
export class AddDrainsComponent {
  protected readonly its = DRAINS;
}
