import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Modals } from '@app/ui/page/modals';
import { DayRecord, UlbWaste } from './plants.records';
import { Weighing, weighing } from './weighing';
import { balance } from './weights';

interface Day extends Omit<Weighing, 'ulbs'> {
  ulb: UlbWaste;
  date: string;
}

/** Asks for a town's weights of any day. They begin with what was left the evening before. */
@Injectable({ providedIn: 'root' })
export class WeighDay {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  /** What was saved; undefined when nothing was. */
  async open({ ulb: { ulb_id, ulb_nm }, ...day }: Day): Promise<unknown> {
    const post = { plnt_id: day.plant.plnt_id, ulb_id };
    const [before, days] = await Promise.all([
      this.ask.list<{ unprcsd_wt?: number }>(route`admin/app/wasteprocessing/details/${day.date}`, {
        post,
        cover: true,
        failed: 'This could not be loaded.',
        ms: 4000,
      }),
      this.ask.list<DayRecord>('admin/app/wasteprocessing/details', { post, cover: true, refused: '' }),
    ]);
    if (before === undefined) return undefined;
    const entered = days?.find(({ frmtd_dt }) => frmtd_dt.split('-').reverse().join('-') === day.date);
    const { gnrtd_wt: tdy_gnrtd_wt_ct, prcsnd_wt: tdy_prcsnd_wt_ct } = entered ?? {};
    const unprcsd_wt = balance(before.at(0)?.unprcsd_wt, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct);
    const ulbs = [{ ulb_id, ulb_nm, unprcsd_wt, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct }];
    return this.modals.open(RecordFormComponent, { of: weighing({ ...day, ulbs }) });
  }
}
