import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { FoldComponent } from './fold.component';

/** Two long sections, of which only one is open at a time. */
@Component({
  selector: 'app-two-parts',
  imports: [FoldComponent],
  template: `
    <section style="height: 300px; overflow: auto">
      @for (name of ['First', 'Second']; track name) {
        <app-fold [open]="unfolded() === name" (openChange)="unfolded.set($event ? name : '')">
          {{ name }} <ng-template #part><p style="height: 2000px"></p></ng-template>
        </app-fold>
      }
    </section>
  `,
})
class TwoPartsComponent {
  readonly unfolded = signal('First');
}

it('FoldComponent scrolls into view when it expands and a long section above it collapses', async () => {
  const fixture = TestBed.createComponent(TwoPartsComponent);
  fixture.autoDetectChanges();
  const list: HTMLElement = fixture.nativeElement.querySelector('section');
  const second = () => list.querySelectorAll<HTMLElement>('app-fold')[1];
  list.scrollTop = 1900;
  await tap(() => second().querySelector('button'));
  await until(() => {
    expect(second().offsetHeight).toBeGreaterThan(2000);
    const [part, frame] = [second(), list].map((it) => it.getBoundingClientRect().top);
    expect(part).toBeCloseTo(frame, -1);
  });
});
