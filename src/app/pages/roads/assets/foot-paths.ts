import { Component } from '@angular/core';
import { ProgrammeScreen } from './programme-screen';
import { CapitalWorkComponent } from './register/capital-work.component';
import type { Register } from './register/register';
import { RegisterComponent } from './register/register.component';
import {
  ALONG,
  AFTER,
  BEFORE,
  DESCRIPTION,
  END,
  FROM,
  SENT_FROM,
  SENT_TO,
  START,
  STRETCH,
  TO,
  WHERE,
} from './register/shapes';

export const FOOTPATHS: Register = {
  title: 'Footpaths',
  rte: 'footpath',
  infra_ctgry_id: 4,
  routes: { roads: 'footpath', add: 'footpaths', change: 'footpaths' },
  figures: {
    rd_ct: 'Total number of roads',
    st_ct: 'Total number of Footpaths',
    p_wr_ct: 'No.of Footpaths in works',
    c_wr_ct: 'No.of repaired Footpaths',
  },
  roadFigures: { st_ct: 'Total Footpaths', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  having: 'Roads having footpaths',
  workCount: 'No.of streetlights',
  id: 'ftpth_id',
  card: [{ key: 'ftpth_id', label: '#' }],
  ends: [
    { ...START, photo: 'intl_img_url_tx', lat: 'strt_lat', lng: 'strt_lng' },
    { ...END, photo: 'fnl_img_url_tx', lat: 'end_lat', lng: 'end_lng' },
  ],
  fields: [
    { key: 'strt_lctn_nm', ...FROM },
    { key: 'end_lctn_nm', ...TO },
    { key: 'ftpht_lngth_ct', label: 'Footpath Length', placeholder: 'Length', kind: 'number' },
    { key: 'ftpht_wdth_ct', label: 'Footpath Width', placeholder: 'Width', kind: 'number' },
    { key: 'ftpht_hght_ct', label: 'Footpath Height', placeholder: 'Height', kind: 'number' },
  ],
  sent: {
    ...WHERE,
    ftpth_id: ['', 'ftpth_id', 'infra_id'],
    strt_lctn_nm: SENT_FROM,
    end_lctn_nm: SENT_TO,
    ftpht_lngth_ct: ['lngth', 'e_lngth_ct'],
    ftpht_wdth_ct: ['wdth', 'e_wdth_ct'],
    ftpht_hght_ct: ['hgt', 'e_hght_ct'],
  },
  hasWorkPhotos: true,
  repairPhotos: [...BEFORE, ...AFTER],
  work: {
    path: 'addfootpath',
    fields: [
      ...ALONG,
      { key: 'lngth', label: 'Length(m)', kind: 'number' },
      { key: 'wdth', label: 'Width(m)', kind: 'number' },
      { key: 'hgt', label: 'Height(m)', placeholder: 'footpath(m)', kind: 'number' },
      DESCRIPTION,
    ],
    photos: STRETCH,
  },
  says: {
    add: 'Add footpath',
    added: 'Footpath added successful',
    changed: 'Footpath Updated successfully',
    deleted: 'footpath deleted successfully',
    repaired: 'foothpath sent for work',
  },
};

@Component({
  selector: 'app-foot-paths',
  imports: [RegisterComponent],
  template: '<app-register [of]="its" [entered]="entered()" />',
})
export class FootPathsComponent extends ProgrammeScreen {
  protected readonly its = FOOTPATHS;
}

@Component({
  selector: 'app-addfootpaths',
  imports: [CapitalWorkComponent],
  template: '<app-capital-work [of]="its" />',
})
export class AddfootpathsComponent {
  protected readonly its = FOOTPATHS;
}
