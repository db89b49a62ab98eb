import { TestBed } from '@angular/core/testing';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { DRAFT_PREFIX, Drafts } from '@app/providers/forms/drafts';
import { discardForms, readingsForm, stageForm, unsentForms } from './unsent';

const tasks = [{ wflw_id: 3, schde_nm: 'Mon/Thu' }, { wflw_id: 3 }];
const [now, then] = ['24-12-2026', '09-12-2026'];

it.each(tasks)("finds what the user has entered for a task's day, and discards only that", async (task) => {
  TestBed.inject(Session).openPosition({ user: { usr_id: 11 } });
  const store = TestBed.inject(KeyValueStore);
  const drafts = TestBed.inject(Drafts);
  const mine = [stageForm(task, now, 31), readingsForm(task, now)];
  const others = [
    stageForm(task, then, 31),
    stageForm({ ...task, wflw_id: 33 }, now, 31),
    stageForm({ ...task, schde_nm: 'Mon/Thu, 14:00' }, now, 31),
  ];
  const colleagues = `12//${stageForm(task, now, 33)}/comment`;
  const sent = `11//${stageForm(task, now, 32)}/ sent`;
  const keys = [...[...mine, ...others].map((form) => `11//${form}/comment`), sent, colleagues];
  await Promise.all(keys.map((key) => store.set(`${DRAFT_PREFIX}${key}`, 'Swept')));
  expect([...(await unsentForms(drafts, task, now))].toSorted()).toEqual(mine.toSorted());

  await discardForms(drafts, task, now, [{ stge_id: 32 }]);
  expect(await store.keys()).toHaveLength(keys.length - 1);
  await discardForms(drafts, task, now);
  expect((await unsentForms(drafts, task, now)).size).toBe(0);
  expect(await store.keys()).toHaveLength(others.length + 1);
  await store.clear();
});
