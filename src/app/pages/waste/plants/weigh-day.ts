import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import type { OpenForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { localDay, turned } from '@app/providers/days';
import { Modals } from '@app/ui/page/modals';
import { DayRecord } from './plants.records';
import { DaySoFar, Weighing, weighing } from './weighing';
import { takenByOthers } from './weights';

/** Asks for the weights of a day. They begin with what was left the evening before. */
@Injectable({ providedIn: 'root' })
export class WeighDay {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  /** What was saved; undefined when nothing was. `listed`: a day as it is listed where this is opened from. */
  open({
    date = localDay(),
    listed,
    ...day
  }: Omit<Weighing, 'look' | 'date' | 'listed'> & {
    date?: string;
    listed?: (date: string) => DayRecord | undefined;
  }): Promise<unknown> {
    const { plnt_id } = day.plant;
    const formOf = (on: string): OpenForm => {
      const look = (ulb_id: unknown, wste_typ_id: unknown) => this.look(on, { plnt_id, ulb_id, wste_typ_id });
      return weighing({ ...day, date: on, look, listed: listed?.(on) });
    };
    const form = formOf(date);
    // What is typed for today comes back with its day; for an earlier one it belongs to that.
    const its = date === localDay() ? { on: formOf } : { name: `${form.name} ${date}` };
    return this.modals.open(RecordFormComponent, { form: { ...form, ...its } });
  }

  private async look(
    date: string,
    { wste_typ_id, ...town }: { plnt_id: number; ulb_id: unknown; wste_typ_id: unknown },
  ): Promise<DaySoFar | undefined> {
    const list = <T>(rte: string, post: object) => this.ask.list<T>(rte, { post, quiet: true });
    const [before, days, daysOfAll] = await Promise.all([
      list<{ unprcsd_wt?: number }>(route`admin/app/wasteprocessing/details/${date}`, town),
      list<DayRecord>('admin/app/wasteprocessing/details', { ...town, wste_typ_id }),
      list<DayRecord>('admin/app/wasteprocessing/details', town),
    ]);
    if (!before || !days || !daysOfAll) return undefined;
    const dayOf = ({ frmtd_dt }: DayRecord) => turned(frmtd_dt);
    const isListed = days.some((it) => dayOf(it) <= date);
    const [its, all] = [days, daysOfAll].map((of) => of.find((it) => dayOf(it) === date));
    return {
      previous: Number(before.at(0)?.unprcsd_wt ?? 0),
      taken: takenByOthers(all, its),
      entered: isListed ? (its ?? {}) : undefined,
    };
  }
}
