import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { Modals } from '../page/modals';
import { MapPage } from './map.page';

describe('MapPage', () => {
  const find = (selector: string) => document.querySelector<HTMLElement>(`ion-modal ${selector}`);

  it('shows a pin at the location of the record', async () => {
    const closed = TestBed.inject(Modals).open(MapPage, { details: { tckt_id: 7, lat: '16.5', lng: 80.6 } });
    await until(() => {
      const map = find('app-area-map')!.getBoundingClientRect();
      const pin = find('.leaflet-marker-icon')!.getBoundingClientRect();
      expect(map.height).toBeGreaterThan(400);
      expect(pin.bottom).toBeCloseTo(map.top + map.height / 2, -1);
    });
    await tap(() => find('ion-button'));
    await closed;
  });

  it.each([undefined, 'nonsense', '{"lat":"1"}', { lat: 0, lng: 0 }])(
    'shows "The location is not known" when the record is %j',
    async (details) => {
      const fixture = TestBed.createComponent(MapPage);
      fixture.componentRef.setInput('details', details);
      await fixture.whenStable();
      expect(fixture.nativeElement.textContent).toContain('The location is not known');
    },
  );
});
