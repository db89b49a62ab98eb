import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Loadable } from '@app/providers/loadable';
import { LoadNoteComponent } from './load-note.component';
import { LoadStateComponent } from './load-state.component';

@Component({
  selector: 'app-screen',
  imports: [LoadNoteComponent, LoadStateComponent],
  template: `
    <app-load-note [loadable]="rows" />
    <b>{{ rows.value().length }}</b>
    <app-load-state [loadable]="rows">{{ rows.value() }}</app-load-state>
  `,
})
class ScreenComponent {
  readonly rows = new Loadable<string[]>([]);
}

it('LoadNoteComponent and LoadStateComponent show only one "Try Again" button when both have the same Loadable', async () => {
  const screen = TestBed.createComponent(ScreenComponent);
  const { rows } = screen.componentInstance;
  const { nativeElement: element } = screen;
  const offers = () => [...element.querySelectorAll('ion-button')].map((it) => it.parentElement.localName);
  const height = () => element.getBoundingClientRect().height;
  await screen.whenStable();
  rows.setData(undefined);
  await screen.whenStable();
  expect(offers()).toEqual(['app-empty-state']);

  rows.setData(['a']);
  await screen.whenStable();
  const before = height();
  rows.state.set('loading');
  await screen.whenStable();
  expect(element.querySelectorAll('[role=progressbar]')).toHaveLength(1);
  expect(height()).toBe(before);

  // The note stays visible during a retry.
  for (const state of ['failed', 'loading'] as const) {
    rows.state.set(state);
    await screen.whenStable();
    expect(element.textContent.match(/out of date/g)).toHaveLength(1);
    expect(offers()).toEqual(['p']);
  }
  rows.setData(['b']);
  await screen.whenStable();
  expect(offers()).toEqual([]);
});

describe('LoadStateComponent', () => {
  it('shows a different message for each loading state', async () => {
    const rows = new Loadable<string[]>([]);
    const fixture = TestBed.createComponent(LoadStateComponent);
    fixture.componentRef.setInput('loadable', rows);
    const element: HTMLElement = fixture.nativeElement;
    await fixture.whenStable();
    expect(element.querySelector('[aria-busy]')).toBeTruthy();

    rows.setData(undefined);
    await fixture.whenStable();
    expect(element.textContent).toContain('Try Again');

    rows.setData([]);
    await fixture.whenStable();
    expect(element.textContent).toContain('Nothing found');

    rows.setData(['a']);
    await fixture.whenStable();
    expect(element.textContent).not.toMatch('Nothing found|Try Again');

    rows.setData(undefined);
    await fixture.whenStable();
    expect(element.textContent).toContain('out of date');
  });
});
