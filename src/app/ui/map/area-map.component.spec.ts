import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { until } from '../../../testing/server';
import { AreaMapComponent } from './area-map.component';
import { DotComponent } from './dot.component';
import { LineComponent } from './line.component';
import { PinComponent } from './pin.component';

const HERE = { lat: 16.5, lng: 80.6 };

@Component({
  imports: [AreaMapComponent, DotComponent, LineComponent, PinComponent],
  template: `
    <div style="width: 300px; position: relative" [style.height.px]="height()">
      <app-area-map [centre]="centre()" [zoom]="16">
        @for (place of pins(); track place) {
          <app-pin [at]="place" text="<b>Well</b>" movable (moved)="dropped = $event" />
        }
        <app-dot [at]="corner" text="Corner" />
        <app-line [through]="[here, corner]" closed />
      </app-area-map>
    </div>
  `,
})
class TestScreen {
  readonly here = HERE;
  readonly corner = { lat: 16.52, lng: 80.63 };
  readonly centre = signal<typeof HERE | undefined>(HERE);
  readonly height = signal(200);
  readonly pins = signal([HERE]);
  dropped?: typeof HERE;
}

describe('AreaMapComponent', () => {
  let fixture: ComponentFixture<TestScreen>;
  let screen: TestScreen;
  const all = (selector: string) => [...fixture.nativeElement.querySelectorAll(selector)] as HTMLElement[];
  const box = (selector: string) => all(selector)[0].getBoundingClientRect();

  const show = async (prepare: (screen: TestScreen) => void = () => undefined) => {
    fixture = TestBed.createComponent(TestScreen);
    screen = fixture.componentInstance;
    prepare(screen);
    await fixture.whenStable();
    await until(() => expect(all('.leaflet-marker-icon').length).toBeGreaterThan(0));
  };

  /** How far the pin's tip is from the middle of the map. */
  const offCentre = () => {
    const pin = box('.leaflet-marker-icon');
    const map = box('app-area-map');
    return Math.hypot(
      pin.left + pin.width / 2 - map.left - map.width / 2,
      pin.bottom - map.top - map.height / 2,
    );
  };

  it('keeps its centre when its space changes', async () => {
    await show();
    expect(offCentre()).toBeLessThan(2);
    screen.height.set(500);
    await fixture.whenStable();
    await until(() => expect(offCentre()).toBeLessThan(2));
  });

  it('shows a text as it is', async () => {
    await show();
    all('.leaflet-marker-icon')[0].click();
    expect(all('.leaflet-popup-content')[0].textContent).toBe('<b>Well</b>');
  });

  it('holds all that is drawn when it has no centre', async () => {
    await show((it) => it.centre.set(undefined));
    await until(() => {
      const map = box('app-area-map');
      const dot = box('path');
      expect(dot.left).toBeGreaterThan(map.left);
      expect(dot.right).toBeLessThan(map.right);
      expect(box('.leaflet-marker-icon').bottom).toBeLessThan(map.bottom);
    });
  });

  it('draws what comes and takes away what goes', async () => {
    await show();
    screen.pins.set([HERE, { lat: 16.501, lng: 80.6 }]);
    await fixture.whenStable();
    expect(all('.leaflet-marker-icon').length).toBe(2);
    screen.pins.set([]);
    await fixture.whenStable();
    expect(all('.leaflet-marker-icon').length).toBe(0);
  });

  it('tells where a pin was dropped', async () => {
    await show();
    const pin = all('.leaflet-marker-icon')[0];
    const { left, top } = pin.getBoundingClientRect();
    const point = (by: number) => ({ clientX: left + by, clientY: top + by, button: 0, bubbles: true });
    pin.dispatchEvent(new MouseEvent('mousedown', point(10)));
    pin.dispatchEvent(new MouseEvent('mousemove', point(40)));
    await until(() => expect(pin.getBoundingClientRect().left).toBeGreaterThan(left));
    pin.dispatchEvent(new MouseEvent('mouseup', point(40)));
    expect(screen.dropped!.lat).toBeLessThan(HERE.lat);
    expect(screen.dropped!.lng).toBeGreaterThan(HERE.lng);
  });
});
