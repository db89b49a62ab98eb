import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Modals } from '@app/ui/page/modals';
import { DayRecord, UlbWaste } from './plants.records';
import { Weighing, weighing } from './weighing';
import { balance } from './weights';

interface Day extends Omit<Weighing, 'ulbs' | 'latest'> {
  ulb: UlbWaste;
  date: string;
}

/** Asks for a town's weights of any day. They begin with what was left the evening before. */
@Injectable({ providedIn: 'root' })
export class WeighDay {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  /** What was saved; undefined when nothing was. */
  async open(day: Day): Promise<unknown> {
    const town = await this.read(day, 'This could not be loaded.');
    if (!town) return undefined;
    const latest = async () => {
      const now = await this.read(day, '');
      return now && [now];
    };
    return this.modals.open(RecordFormComponent, { of: weighing({ ...day, latest, ulbs: [town] }) });
  }

  /** The town after what was entered for the day. */
  private async read({ plant, ulb, date }: Day, failed: string): Promise<UlbWaste | undefined> {
    const { ulb_id, ulb_nm } = ulb;
    const options = { post: { plnt_id: plant.plnt_id, ulb_id }, cover: true, failed, ms: 4000 };
    const [before, days] = await Promise.all([
      this.ask.list<{ unprcsd_wt?: number }>(route`admin/app/wasteprocessing/details/${date}`, options),
      this.ask.list<DayRecord>('admin/app/wasteprocessing/details', options),
    ]);
    if (!before || !days) return undefined;
    const entered = days.find(({ frmtd_dt }) => frmtd_dt.split('-').reverse().join('-') === date);
    const { gnrtd_wt: tdy_gnrtd_wt_ct, prcsnd_wt: tdy_prcsnd_wt_ct } = entered ?? {};
    const unprcsd_wt = balance(before.at(0)?.unprcsd_wt, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct);
    return { ulb_id, ulb_nm, unprcsd_wt, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct };
  }
}
