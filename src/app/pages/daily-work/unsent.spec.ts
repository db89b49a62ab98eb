import { TestBed } from '@angular/core/testing';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { SHELF } from '@app/providers/forms/kept-entries';
import { localDay, turned } from '@app/providers/days';
import { discardForms, isPast, readingsForm, stageForm, unsentForms } from './unsent';

const task = { wflw_id: 3 };
const [now, then] = [localDay(13), localDay(15)].map(turned);

it('only what belongs to a task of a day long ago is past', () => {
  const past = [stageForm(task, then, 31), readingsForm(task, then)];
  const others = [stageForm(task, now, 31), readingsForm(task, now), `visit ${then}`];
  const entries = (forms: string[]) => forms.flatMap((form) => [`11//${form}/photos`, `11//${form}/ sent`]);
  expect(entries([...past, ...others]).filter(isPast)).toEqual(entries(past));
});

it("finds what was entered for a task's day, and discards nothing else", async () => {
  const store = TestBed.inject(KeyValueStore);
  const mine = [stageForm(task, now, 31), readingsForm(task, now)];
  const others = [stageForm(task, then, 31), stageForm({ wflw_id: 33 }, now, 31)];
  const sent = `11//${stageForm(task, now, 32)}/ sent`;
  const keys = [...[...mine, ...others].map((form) => `11//${form}/comment`), sent];
  await Promise.all(keys.map((key) => store.set(`${SHELF}${key}`, 'Swept')));
  expect([...(await unsentForms(store, task, now))].toSorted()).toEqual(mine.toSorted());

  await discardForms(store, task, now, [{ stge_id: 32 }]);
  expect(await store.keys()).toHaveLength(keys.length - 1);
  await discardForms(store, task, now);
  expect((await unsentForms(store, task, now)).size).toBe(0);
  expect(await store.keys()).toHaveLength(others.length);
  await store.clear();
});
