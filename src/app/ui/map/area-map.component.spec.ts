import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { settle, until } from '@testing/server';
import { Point } from '@app/providers/position/point';
import { AreaMapComponent } from './area-map.component';
import { CircleComponent } from './circle.component';
import { DotComponent } from './dot.component';
import { LabelComponent } from './label.component';
import { LineComponent } from './line.component';
import { PinComponent } from './pin.component';

const HERE = { lat: 16.5, lng: 80.6 };
const NEAR = { lat: 16.501, lng: 80.601 };
const FAR = { lat: 16.52, lng: 80.63 };

@Component({
  imports: [AreaMapComponent, CircleComponent, DotComponent, LabelComponent, LineComponent, PinComponent],
  template: `
    <div style="width: 300px; position: relative" [style.height.px]="height()">
      <app-area-map [centre]="centre()" [maxZoom]="nearest()" [subject]="record()" [walker]="walker()">
        @for (place of pins(); track $index) {
          <app-pin
            [text]="text()"
            [point]="place"
            [movable]="movable()"
            [showsLabel]="named()"
            (moved)="dropped = $event"
          />
        }
        <app-dot text="Corner" [point]="corner()" />
        @if (stretch(); as ends) {
          <app-label besideLine text="4 m" [ends]="ends" />
        }
        <app-line closed text="Ward 7" [points]="[here, corner()]" />
        @for (plot of plots(); track $index) {
          <app-line closed [text]="plot.name" [points]="plot.corners" />
        }
        @for (corner of plots()[0]?.corners; track $index) {
          <app-label besideLine text="22 m" [ends]="[corner, plots()[0].corners[($index + 1) % 4]]" />
        }
        @if (radius(); as metres) {
          <app-circle [point]="here" [radius]="metres" />
        }
      </app-area-map>
    </div>
  `,
})
class TestScreen {
  readonly here = HERE;
  readonly corner = signal(FAR);
  readonly centre = signal<Point | undefined>(undefined);
  readonly height = signal(200);
  readonly movable = signal(true);
  readonly nearest = signal(18);
  readonly named = signal(false);
  readonly pins = signal([HERE]);
  readonly plots = signal<{ name: string; corners: Point[] }[]>([]);
  readonly radius = signal(0);
  readonly record = signal(1);
  readonly text = signal('<b>Well</b>\n6 m deep');
  readonly stretch = signal<[Point, Point] | undefined>(undefined);
  readonly walker = signal<Point | undefined>(undefined);
  dropped?: Point;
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
    await until(() => expect(all('.leaflet-tile').length).toBeGreaterThan(0));
  };

  /** Returns how many pixels two boxes overlap; negative if they don't. */
  const cover = (a: DOMRect, b: DOMRect) =>
    Math.min(
      Math.min(a.right, b.right) - Math.max(a.left, b.left),
      Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top),
    );

  /** Zooms by one level. Until the animation ends, the map ignores taps. */
  const zoom = async (way: 'in' | 'out') => {
    const scale = () => all('.leaflet-proxy')[0].style.transform;
    const before = scale();
    all(`.leaflet-control-zoom-${way}`)[0].click();
    await until(() => expect(scale()).not.toBe(before));
    await until(() => expect(all('.leaflet-zoom-anim')).toEqual([]));
  };

  /** Returns the pin's distance from the middle of the map, in pixels: to the right, and down. */
  const offCentre = () => {
    const pin = box('.leaflet-marker-icon');
    const map = box('app-area-map');
    return [pin.left + pin.width / 2 - map.left - map.width / 2, pin.bottom - map.top - map.height / 2];
  };
  const isCentred = () => expect(Math.hypot(...offCentre())).toBeLessThan(2);

  const holdsAll = () => {
    const map = box('app-area-map');
    const [pin, dot] = [box('.leaflet-marker-icon'), box('path')];
    expect(pin.top).toBeGreaterThan(map.top);
    expect(pin.bottom).toBeLessThan(map.bottom);
    expect(dot.left).toBeGreaterThan(map.left);
    expect(dot.right).toBeLessThan(map.right);
    expect(Math.abs(dot.left - pin.left)).toBeGreaterThan(map.width / 6);
  };

  it('keeps its centre when its height changes', async () => {
    await show((it) => it.centre.set(HERE));
    isCentred();
    screen.height.set(500);
    await fixture.whenStable();
    await until(isCentred);
  });

  it.each([200, 0])(
    'fits all pins and shapes into the view when no centre is set (initial height: %i px)',
    async (height) => {
      fixture = TestBed.createComponent(TestScreen);
      fixture.componentInstance.height.set(height);
      await fixture.whenStable();
      await until(() => expect(all('path').length).toBeGreaterThan(0));
      fixture.componentInstance.height.set(200);
      await until(holdsAll);
    },
  );

  it('keeps its view when the location of the same record changes', async () => {
    await show((it) => {
      it.centre.set(HERE);
      it.height.set(400);
    });
    all('.leaflet-marker-icon')[0].click();
    const moveTo = async (place: Point) => {
      screen.pins.set([place]);
      screen.centre.set(place);
      screen.corner.set(place);
      await fixture.whenStable();
    };
    await moveTo(NEAR);
    // The pin has moved with its open text, but the map hasn't.
    expect(all('.leaflet-popup-content')[0].innerText).toBe('<b>Well</b>\n6 m deep');
    expect(offCentre()[0]).toBeGreaterThan(100);
    await moveTo(FAR);
    expect(all('.leaflet-marker-icon')).toEqual([]);
    screen.record.set(2);
    await until(isCentred);
  });

  it.each([
    ['as wide as the longest line of its text', 'Well\n6 m deep\nbeside the old mill\nat the river', 220],
    ['no wider than the map', 'The well beside the old mill at the river, near the road to the temple', 300],
  ])('opens a popup that is %s', async (_, text, most) => {
    await show((it) => {
      it.centre.set(HERE);
      it.text.set(text);
    });
    all('.leaflet-marker-icon')[0].click();
    expect(all('.leaflet-popup-content')[0].innerText).toBe(text);
    expect(box('.leaflet-popup').width).toBeLessThan(most);
  });

  it('updates its pins when their list changes', async () => {
    await show();
    screen.pins.set([HERE, NEAR]);
    await fixture.whenStable();
    screen.movable.set(false);
    await fixture.whenStable();
    expect(all('.leaflet-marker-icon img').length).toBe(2);
    screen.pins.set([]);
    await fixture.whenStable();
    expect(all('.leaflet-marker-icon').length).toBe(0);
  });

  it('draws no pins far outside the visible area', async () => {
    await show((it) => {
      it.centre.set(HERE);
      it.pins.set([HERE, FAR]);
      it.stretch.set([HERE, { lat: HERE.lat + 0.0005, lng: HERE.lng }]);
    });
    const texts = () => all('.leaflet-marker-icon').map((it) => it.textContent!.trim());
    await until(() => expect(texts()).toEqual(['', '4 m']));
    const [pin, label] = ['img', 'span'].map((it) => box(`.leaflet-marker-icon ${it}`));
    expect(label.left).toBeGreaterThan(pin.left + pin.width / 2);
    await until(() => {
      all('.leaflet-control-zoom-out')[0].click();
      expect(texts()).toEqual(['']);
    });
  });

  it('separates the labels of pins that are close together', async () => {
    await show((it) => {
      it.named.set(true);
      it.pins.set([HERE, HERE, NEAR, { lat: HERE.lat + 0.0003, lng: HERE.lng + 0.0003 }]);
    });
    const areApart = () => {
      const boxes = (selector: string) => all(`app-pin ${selector}`).map((it) => it.getBoundingClientRect());
      const names = boxes('span');
      expect(names.length).toBe(4);
      names.forEach((name, i) => {
        for (const it of [...names.slice(i + 1), ...boxes('img')]) expect(cover(name, it)).toBeLessThan(2);
      });
    };
    await until(areApart);
    await zoom('out');
    await until(areApart);
  });

  it('keeps the name of an area apart from the length label of its border', async () => {
    await show((it) => {
      const north = { lat: NEAR.lat, lng: HERE.lng };
      it.corner.set(north);
      it.stretch.set([HERE, north]);
    });
    await until(() => {
      const [name, length] = ['.leaflet-tooltip', 'app-label span'].map(box);
      expect(Math.max(name.top - length.bottom, length.top - name.bottom)).toBeGreaterThan(-2);
    });
  });

  it('hides texts that would overlap at the current zoom level', async () => {
    const plot = (name: string, east: number) => ({
      name,
      corners: [
        [1, east],
        [1, east + 2],
        [-1, east + 2],
        [-1, east],
      ].map(([up, right]) => ({ lat: HERE.lat + up / 1e4, lng: HERE.lng + right / 1e4 })),
    });
    await show((it) => {
      it.centre.set(HERE);
      it.nearest.set(20);
      it.height.set(400);
      it.plots.set([plot('', -2), plot('Lake', 0), plot('Stores', 2)]);
    });
    for (const [way, lengths, names] of [
      ['in', 1, 4],
      ['in', 4, 4],
      ['out', 1, 4],
      ['out', 0, 2],
      ['out', 0, 2],
      ['in', 0, 2],
      ['in', 1, 4],
      ['in', 4, 4],
    ] as const) {
      await zoom(way);
      await until(() => {
        const shown = ['.leaflet-marker-icon span', '.leaflet-tooltip'].map((selector) =>
          all(selector).filter((it) => getComputedStyle(it).visibility === 'visible'),
        );
        expect(shown.map((it) => it.length)).toEqual([lengths, names]);
        const boxes = shown.flat().map((it) => it.getBoundingClientRect());
        boxes.forEach((a, i) => boxes.slice(i + 1).forEach((b) => expect(cover(a, b)).toBeLessThan(2)));
      });
    }
  });

  it('draws a circle with the given radius in metres', async () => {
    await show((it) => {
      it.centre.set(HERE);
      it.radius.set(30);
    });
    // At zoom level 18, a pixel is 0.597 m at the equator.
    const width = 60 / (0.597 * Math.cos((HERE.lat * Math.PI) / 180));
    expect(Math.abs(all('path').at(-1)!.getBoundingClientRect().width - width)).toBeLessThan(4);
  });

  it('emits the point where the user drops a pin', async () => {
    await show((it) => it.centre.set(HERE));
    const pin = all('.leaflet-marker-icon')[0];
    const { left, top } = pin.getBoundingClientRect();
    const point = (by: number) => ({ clientX: left + by, clientY: top + by, button: 0, bubbles: true });
    pin.dispatchEvent(new MouseEvent('mousedown', point(10)));
    pin.dispatchEvent(new MouseEvent('mousemove', point(40)));
    await until(() => expect(pin.getBoundingClientRect().left).toBeGreaterThan(left));
    pin.dispatchEvent(new MouseEvent('mouseup', point(40)));
    expect(screen.dropped!.lat).toBeLessThan(HERE.lat);
    expect(screen.dropped!.lng).toBeGreaterThan(HERE.lng);
    isCentred();
  });

  it('stops following the walker after the user has dragged the map', async () => {
    await show((it) => {
      it.centre.set(HERE);
      it.walker.set(HERE);
    });
    const walkTo = async (place: Point) => {
      screen.pins.set([place]);
      screen.walker.set(place);
      await fixture.whenStable();
    };
    await walkTo(NEAR);
    await until(isCentred);

    const { left, top } = box('app-area-map');
    const point = (by: number) => ({ clientX: left + 50 + by, clientY: top + 50, button: 0, bubbles: true });
    const map = all('app-area-map')[0];
    map.dispatchEvent(new MouseEvent('mousedown', point(0)));
    map.dispatchEvent(new MouseEvent('mousemove', point(60)));
    await until(() => expect(offCentre()[0]).toBeGreaterThan(30));
    map.dispatchEvent(new MouseEvent('mouseup', point(60)));
    await walkTo(HERE);
    await settle(400);
    expect(Math.hypot(...offCentre())).toBeGreaterThan(200);
  });

  it('throws no error when it is destroyed during a zoom animation', async () => {
    await show();
    const failed = vi.fn((event: Event) => event.preventDefault());
    addEventListener('error', failed);
    all('.leaflet-control-zoom-out')[0].click();
    await until(() => expect(all('.leaflet-zoom-anim')).not.toEqual([]));
    fixture.destroy();
    await settle(400);
    removeEventListener('error', failed);
    expect(failed).not.toHaveBeenCalled();
  });
});
