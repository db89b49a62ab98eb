import { TestBed } from '@angular/core/testing';
import { enter } from '@testing/screen';
import { requestOf, settle, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { RunDone, WorkflowStage } from '@app/pages/daily-work/work.records';
import WorkflowDetailsPage from './workflow-details.page';

it('shows the comment of a stage that was first saved without one', async () => {
  await TestBed.inject(Screens).open('/done', { data: { wflw_rn_id: 7 } } satisfies RunDone);
  const screen = TestBed.createComponent(WorkflowDetailsPage);
  screen.autoDetectChanges();
  enter(screen);
  await settle();
  const notes = [{}, { wflw_rn_nte_tx: '' }, { wflw_rn_nte_tx: 'Pipe broken' }, { wflw_rn_nte_tx: 'Mended' }];
  const data: WorkflowStage[] = [{ stge_id: 1, notes }];
  requestOf('wf/run/7/complete/stages').flush({ status: 200, data });
  await until(() => expect(screen.nativeElement.textContent).toMatch(/Comments: Pipe broken\s*$/));
});
