import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { requestOf, settle, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { CompletedTaskParams, WorkflowStage } from '@app/pages/daily-work/work.records';
import WorkflowDetailsPage from './workflow-details.page';

it('WorkflowDetailsPage shows the first non-empty comment of a stage', async () => {
  await TestBed.inject(Screens).open('/done', { data: { wflw_rn_id: 7 } } satisfies CompletedTaskParams);
  const screen = TestBed.createComponent(WorkflowDetailsPage);
  screen.autoDetectChanges();
  enterScreen(screen);
  await settle();
  const notes = [{}, { wflw_rn_nte_tx: '' }, { wflw_rn_nte_tx: 'Pipe broken' }, { wflw_rn_nte_tx: 'Mended' }];
  const data: WorkflowStage[] = [{ stge_id: 1, notes }];
  requestOf('wf/run/7/complete/stages').flush({ status: 200, data });
  await until(() => expect(screen.nativeElement.textContent).toMatch(/Comments: Pipe broken\s*$/));
});
