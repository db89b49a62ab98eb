import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Modals } from '@app/ui/page/modals';
import { UlbWaste } from './plants.records';
import { Weighing, weighing } from './weighing';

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
    const left = await this.ask.post<{ unprcsd_wt?: number }[]>(
      route`admin/app/wasteprocessing/details/${day.date}`,
      { plnt_id: day.plant.plnt_id, ulb_id },
      { cover: true, failed: 'This could not be loaded.', ms: 4000 },
    );
    if (left === undefined) return undefined;
    const ulbs = [{ ulb_id, ulb_nm, unprcsd_wt: left?.at(0)?.unprcsd_wt ?? 0 }];
    return this.modals.open(RecordFormComponent, { of: weighing({ ...day, ulbs }) });
  }
}
