import { TestBed } from '@angular/core/testing';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { DRAFT_PREFIX, Drafts } from '@app/providers/forms/drafts';
import { WorkflowTask } from '@app/pages/daily-work/work.records';
import { discardDrafts, readingsDraftName, stageDraftName, findDraftNames } from './task-drafts';

const tasks: [string, WorkflowTask][] = [
  ['with a schedule', { wflw_id: 3, schde_nm: 'Mon/Thu' }],
  ['without a schedule', { wflw_id: 3 }],
];
const [now, then] = ['24-12-2026', '09-12-2026'];

it.each(tasks)('findDraftNames() returns only the drafts of the given day for a task %s', async (_, task) => {
  TestBed.inject(Session).storePosition({ user: { usr_id: 11 } });
  const store = TestBed.inject(KeyValueStore);
  const drafts = TestBed.inject(Drafts);
  const mine = [stageDraftName(task, now, 31), readingsDraftName(task, now)];
  const others = [
    stageDraftName(task, then, 31),
    stageDraftName({ ...task, wflw_id: 33 }, now, 31),
    stageDraftName({ ...task, schde_nm: 'Mon/Thu, 14:00' }, now, 31),
  ];
  const colleagues = `12//${stageDraftName(task, now, 33)}/comment`;
  const sent = `11//${stageDraftName(task, now, 32)}/ sent`;
  const keys = [...[...mine, ...others].map((form) => `11//${form}/comment`), sent, colleagues];
  await Promise.all(keys.map((key) => store.set(`${DRAFT_PREFIX}${key}`, 'Swept')));
  expect([...(await findDraftNames(drafts, task, now))].toSorted()).toEqual(mine.toSorted());

  await discardDrafts(drafts, task, now, [{ stge_id: 32 }]);
  expect(await store.keys()).toHaveLength(keys.length - 1);
  await discardDrafts(drafts, task, now);
  expect((await findDraftNames(drafts, task, now)).size).toBe(0);
  expect(await store.keys()).toHaveLength(others.length + 1);
  await store.clear();
});
