import { Component, Type, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonContent } from '@ionic/angular/ion-content';
import { userEvent } from 'vitest/browser';
import { settle, until } from '@testing/server';
import { Loadable } from '@app/providers/loadable';
import { LoadStateComponent } from '../load-state/load-state.component';
import { VirtualForDirective } from './virtual-list.component';

interface Worker {
  id: number;
}

const workersFrom = (first: number, count: number): Worker[] =>
  Array.from({ length: count }, (_, i) => ({ id: first + i }));

@Component({
  selector: 'app-workers',
  imports: [IonContent, LoadStateComponent, VirtualForDirective],
  template: `
    <ion-content style="height: 600px" [style.display]="hidden() ? 'none' : 'block'">
      @if (above()) {
        <div style="height: 3000px"></div>
      }
      <app-load-state [loadable]="workers">
        <label
          *appVirtualFor="let worker of workers.value(); track 'id'; height: 50; ahead: ahead()"
          style="display: block"
          [style.height.px]="height()(worker)"
        >
          <input [attr.aria-label]="worker.id" />
        </label>
      </app-load-state>
    </ion-content>
  `,
})
class WorkersComponent {
  readonly height = signal((_: Worker): number => 50);
  readonly above = signal(false);
  readonly ahead = signal(800);
  readonly hidden = signal(false);
  readonly workers = new Loadable<Worker[]>([]);
}

@Component({
  selector: 'app-wards',
  imports: [VirtualForDirective],
  template: `
    <div style="height: 600px; overflow: auto">
      <section *appVirtualFor="let ward of wards; track 'name'; height: 4000">
        <h2 style="position: sticky; top: 0; margin: 0; height: 40px">{{ ward.name }}</h2>
        <label
          *appVirtualFor="let worker of ward.workers; track 'id'"
          style="display: block"
          [style.height.px]="50 + (worker.id % 7) * 40"
        >
          <input [attr.aria-label]="worker.id" />
        </label>
      </section>
    </div>
  `,
})
class WardsComponent {
  readonly wards = Array.from({ length: 50 }, (_, ward) => ({
    name: `Ward ${ward}`,
    workers: workersFrom(ward * 100, 100),
  }));
}

describe('VirtualForDirective', () => {
  let scroller: HTMLElement;

  const open = async <T>(screen: Type<T>) => {
    const fixture = TestBed.createComponent(screen);
    fixture.autoDetectChanges();
    const [content] = fixture.nativeElement.children;
    scroller = (await content.getScrollElement?.()) ?? content;
    return fixture.componentInstance;
  };
  const openLoaded = async () => {
    const screen = await open(WorkersComponent);
    await settle(50);
    screen.workers.setData(workersFrom(0, 5000));
    await until(() => expect(seen()[0]).toBe(0));
    return screen;
  };
  const fields = () => [...document.querySelectorAll<HTMLInputElement>('label input')];
  const field = (id: number) => fields().find((it) => it.ariaLabel === `${id}`)!;
  /** Returns the ids of the workers on the screen. Fails if rows are missing. */
  const seen = () => {
    const { top, bottom } = scroller.getBoundingClientRect();
    const ids = new Set<number>();
    for (let y = top + 1; y < bottom; y += 4) {
      const shown = document.elementFromPoint(100, y)?.closest('label, h2');
      expect(shown).toBeTruthy();
      if (shown!.matches('label')) ids.add(Number(shown!.querySelector('input')!.ariaLabel));
    }
    return [...ids];
  };
  const scrollTo = async (id: number) => {
    for (const first of [id - 1, id]) {
      scroller.scrollTop = first * 50;
      await until(() => expect(seen()[0]).toBe(first));
    }
  };

  it('renders only the rows near the screen', async () => {
    await openLoaded();
    expect(scroller.scrollHeight).toBe(5000 * 50);
    for (let frame = 0; frame < 20; frame++) {
      scroller.scrollTop += 700;
      await until(seen);
    }
    scroller.scrollTop = scroller.scrollHeight;
    await until(() => expect(seen().at(-1)).toBe(4999));
    expect(fields().length).toBeLessThan(100);
  });

  it('renders rows ahead in small batches while the user is not scrolling', async () => {
    const { ahead } = await openLoaded();
    ahead.set(5000);
    const before = fields().length;
    await until(() => expect(fields().length).toBeGreaterThan(before));
    expect(fields().length).toBeLessThan(100);
    await until(() => expect(fields().length).toBeGreaterThan(100));
    scroller.scrollTop = 4000;
    seen();
  });

  it('continues to render rows in advance after the list was hidden', async () => {
    const { ahead, hidden } = await openLoaded();
    hidden.set(true);
    ahead.set(5000);
    await settle(400);
    hidden.set(false);
    await until(() => expect(fields().length).toBeGreaterThan(100));
  });

  it('keeps what the user has typed in a row after a reload', async () => {
    const { workers } = await openLoaded();
    await userEvent.fill(field(3), 'on leave');
    await scrollTo(2000);
    workers.setData([{ id: 5001 }, ...workersFrom(3, 4997)]);
    scroller.scrollTop = 0;
    await until(() => expect(seen().slice(0, 2)).toEqual([5001, 3]));
    expect(fields().filter(({ value }) => value)).toEqual([field(3)]);
  });

  it.each([
    ['more', [...workersFrom(5000, 300), ...workersFrom(0, 5000)]],
    ['fewer', workersFrom(300, 4700)],
  ])('keeps the same rows on the screen after a reload with %s rows above them', async (_, reply) => {
    const { workers } = await openLoaded();
    await scrollTo(2000);
    workers.setData(reply);
    await settle(100);
    expect(seen()[0]).toBe(2000);
  });

  it.each<[string, (screen: WorkersComponent) => unknown]>([
    ['rows are far lower than expected', ({ height }) => height.set(() => 5)],
    ['rows are far higher than expected', ({ height }) => height.set(({ id }) => 10 + (id % 9) * 300)],
    ['the list gets shorter', ({ workers }) => workers.setData(workersFrom(0, 30))],
    ['content appears above the list', ({ above }) => above.set(true)],
    [
      'the list is shown again after it was hidden',
      async ({ hidden }) => {
        hidden.set(true);
        await settle(50);
        hidden.set(false);
      },
    ],
  ])('fills the screen when %s', async (_, change) => {
    const screen = await openLoaded();
    await scrollTo(2000);
    await change(screen);
    await settle(50);
    await until(seen);
    await until(() => {
      scroller.scrollTop = scroller.scrollHeight;
      expect(seen().at(-1)).toBe(screen.workers.value().length - 1);
    });
  });

  it('moves the focus to the next row when Tab is pressed', async () => {
    await openLoaded();
    const last = fields().length - 1;
    field(last).focus();
    for (let id = last + 1; id < last + 6; id++) {
      await until(() => expect(field(id)).toBeTruthy());
      await userEvent.tab();
      expect(document.activeElement).toBe(field(id));
    }
    scroller.scrollTop = 100_000;
    await until(() => expect(seen()[0]).toBe(2000));
    await userEvent.tab({ shift: true });
    expect(document.activeElement).toBe(field(last + 4));
  });

  it('keeps the scroll position when rows above the screen are rendered', async () => {
    await open(WardsComponent);
    await until(() => expect(seen()[0]).toBe(0));
    scroller.scrollTop = 100_000;
    await settle(100);
    await until(() => expect(seen().length).toBeGreaterThan(1));
    for (let step = 0; step < 50; step++) {
      const [, second] = seen();
      const { top } = field(second).getBoundingClientRect();
      scroller.scrollTop -= 200;
      await settle(30);
      expect(field(second).getBoundingClientRect().top - top).toBeCloseTo(200, 0);
    }
  });
});
