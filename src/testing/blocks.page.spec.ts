import { TestBed } from '@angular/core/testing';
import { BlocksPage } from './blocks.page';
import { until } from './server';

it('BlocksPage renders all building blocks without an error', async () => {
  const errors = vi.spyOn(console, 'error');
  const fixture = TestBed.createComponent(BlocksPage);
  fixture.autoDetectChanges();
  // Charts and maps appear last: their libraries load separately.
  for (const late of ['canvas', '.leaflet-marker-icon'])
    await until(() => expect(fixture.nativeElement.querySelector(late)).not.toBeNull());
  await fixture.whenStable();
  expect(errors.mock.calls).toEqual([]);
});
