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

export const MEDIANS: Register = {
  title: 'Medians',
  rte: 'medians',
  infra_ctgry_id: 5,
  routes: { roads: 'medians', add: 'Medians', change: 'medians' },
  figures: {
    rd_ct: 'Total number of roads',
    st_ct: 'Total number of Medians',
    p_wr_ct: 'No.of Medians in works',
    c_wr_ct: 'No.of repaired Medians',
  },
  roadFigures: { st_ct: 'Total Medianss', p_wr_ct: 'Repair inprogress', c_wr_ct: 'Repair completed' },
  having: 'Roads having medians',
  workCount: 'No.of streetlights',
  id: 'mdn_id',
  card: [{ key: 'mdn_id', label: '#' }],
  ends: [START, END],
  fields: [
    { key: 'strt_lndmrk_nm', ...FROM },
    { key: 'end_lnd_mrk_nm', ...TO },
    { key: 'lngth_ct', label: 'Median Length', placeholder: 'Length', kind: 'number' },
    { key: 'wdth_ct', label: 'Median Width', placeholder: 'Width', kind: 'number' },
    { key: 'hght_ct', label: 'Median Height', placeholder: 'Height', kind: 'number' },
  ],
  sent: {
    ...WHERE,
    mdn_id: ['', 'mdn_id', 'infra_id'],
    strt_lndmrk_nm: SENT_FROM,
    end_lnd_mrk_nm: SENT_TO,
    lngth_ct: ['lngth', 'e_lngth_ct'],
    wdth_ct: ['wdth', 'e_wdth_ct'],
    hght_ct: ['hgt', 'e_hght_ct'],
  },
  hasWorkPhotos: true,
  repairPhotos: [...BEFORE, ...AFTER],
  work: {
    path: 'addmedians',
    fields: [
      ...ALONG,
      { key: 'lngth', label: 'Length(m)', kind: 'number' },
      { key: 'wdth', label: 'Width(m)', kind: 'number' },
      { key: 'hgt', label: 'Height(m)', placeholder: 'Median(m)', kind: 'number' },
      DESCRIPTION,
    ],
    photos: STRETCH,
  },
  says: {
    add: 'Add Median',
    added: 'Median added successful',
    changed: 'Median Updated successfully',
    deleted: 'medians deleted successfully',
    repaired: 'Median sent for work',
  },
};

@Component({
  selector: 'app-medians',
  imports: [RegisterComponent],
  template: '<app-register [of]="its" [entered]="entered()" />',
})
export class MediansComponent extends ProgrammeScreen {
  protected readonly its = MEDIANS;
}

@Component({
  selector: 'app-add-medians',
  imports: [CapitalWorkComponent],
  template: '<app-capital-work [of]="its" />',
})
export class AddMediansComponent {
  protected readonly its = MEDIANS;
}
