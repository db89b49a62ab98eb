import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { requestOf, tap, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import PotholesDataComponent from './potholes-data.component';
import RoadDetailsComponent from './road-details.component';

function show(screen: typeof PotholesDataComponent | typeof RoadDetailsComponent) {
  const shown = TestBed.createComponent<PotholesDataComponent | RoadDetailsComponent>(screen);
  shown.autoDetectChanges();
  enterScreen(shown);
  return shown.nativeElement as HTMLElement;
}

it.each([
  ['wrkMnt/roads/data', undefined, PotholesDataComponent],
  ['wrkMnt/roads/data', [null, null, null], PotholesDataComponent],
  ['wrkMnt/roads/details', undefined, RoadDetailsComponent],
  ['wrkMnt/roads/details', { results: null, groupres: null }, RoadDetailsComponent],
])('DrillDownComponent shows "Nothing found" when %s returns no data', async (rte, data, screen) => {
  const shown = show(screen);
  (await until(() => requestOf(rte, 'POST'))).flush({ status: 200, data });
  await until(() => expect(shown.textContent).toContain('Nothing found'));
});

it('DrillDownComponent opens a town only once after a double tap', async () => {
  const shown = show(PotholesDataComponent);
  const open = vi.spyOn(TestBed.inject(Screens), 'open');
  const towns = [{ ulb_id: 51, ulb_nm: 'Nandipura' }];
  (await until(() => requestOf('wrkMnt/roads/data', 'POST'))).flush({
    status: 200,
    data: [[], towns, towns],
  });
  await tap(() => {
    const town = shown.querySelector<HTMLElement>('button.row');
    town?.click();
    return town;
  });
  expect((await until(() => requestOf('wrkMnt/roads/data', 'POST'))).data.ulb_id).toBe(51);
  expect(open).not.toHaveBeenCalled();
});
