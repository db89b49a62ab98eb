import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { Point, distance } from '@app/providers/position/point';
import { PlacePickerComponent } from './place-picker.component';

const TOWN = { lat: 16.5, lng: 80.6 };

@Component({
  imports: [PlacePickerComponent],
  template: `<app-place-picker
    [point]="place()"
    [initialCentre]="town"
    (selected)="place.set(rounded($event))"
  />`,
})
class TestScreen {
  readonly town = TOWN;
  readonly place = signal<Point | undefined>(undefined);
  readonly rounded = ({ lat, lng }: Point) => ({ lat: +lat.toFixed(6), lng: +lng.toFixed(6) });
}

describe('PlacePickerComponent', () => {
  let fixture: ComponentFixture<TestScreen>;
  const find = (selector: string) => fixture.nativeElement.querySelector(selector) as HTMLElement;
  /** Returns how far the pin is to the right of the map's centre, in pixels. */
  const pinOffset = () => {
    const [pin, map] = ['.leaflet-marker-icon', 'app-area-map'].map((it) => find(it).getBoundingClientRect());
    return pin.left + pin.width / 2 - map.left - map.width / 2;
  };
  const tap = async (toTheRight: number) => {
    const map = find('app-area-map');
    const { left, top, width, height } = map.getBoundingClientRect();
    const at = { clientX: left + width / 2 + toTheRight, clientY: top + height / 2, bubbles: true };
    map.dispatchEvent(new MouseEvent('click', at));
    await fixture.whenStable();
  };

  beforeEach(async () => {
    fixture = TestBed.createComponent(TestScreen);
    fixture.nativeElement.style.cssText = 'display: block; width: 300px';
    await fixture.whenStable();
    await until(() => expect(find('.leaflet-tile')).not.toBeNull());
  });

  it('moves the pin to the tapped point', async () => {
    expect(find('.leaflet-marker-icon')).toBeNull();
    for (const toTheRight of [60, -80]) {
      await tap(toTheRight);
      expect(Math.abs(pinOffset() - toTheRight)).toBeLessThan(2);
    }
    // 80 pixels are 46 m at this zoom level.
    expect(distance(fixture.componentInstance.place()!, TOWN).toFixed()).toBe('46');
  });

  it('does not scroll the page when the user touches the map', () => {
    const page = fixture.nativeElement as HTMLElement;
    const map = find('app-area-map');
    Object.assign(page.style, {
      height: `${map.offsetHeight + 100}px`,
      paddingTop: '200px',
      overflow: 'auto',
    });
    map.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    expect(document.activeElement).toBe(map);
    expect(page.scrollTop).toBe(0);
  });

  it('selects the centre of the map when Enter is pressed', async () => {
    const enter = () => new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
    find('.leaflet-control-zoom-in').dispatchEvent(enter());
    expect(fixture.componentInstance.place()).toBeUndefined();
    find('app-area-map').dispatchEvent(enter());
    expect(distance(fixture.componentInstance.place()!, TOWN)).toBeLessThan(1);
  });

  it('centres the map on the new point when its `point` input changes', async () => {
    await tap(60);
    fixture.componentInstance.place.set({ lat: 17, lng: 81 });
    await until(() => expect(Math.abs(pinOffset())).toBeLessThan(2));
  });
});
