import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { Messages, whenToShow } from './messages';

it('toast() replaces the previous toast', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  messages.offerAction('Update available!', 'Reload');
  messages.toast('Not saved', 9000);
  messages.toast('Not loaded', 9000);
  messages.toast('Not loaded', 9000);
  await until(() => expect(shown()).toEqual(['Update available!', 'Not loaded']));
});

const [sentForm, other, list] = [{}, {}, {}];

it.each([
  ['shows a failed load after the result of a save', { loadSubject: list }, { sentForm }, 'after it'],
  ['shows a failed load after a message about missing input', { loadSubject: list }, {}, 'after it'],
  ['replaces a failed load at once by the next one', { loadSubject: list }, { loadSubject: other }, 'now'],
  ['shows a failed load at once when no toast is open', { loadSubject: list }, undefined, 'now'],
  ['lets the user read the result of another save first', { sentForm }, { sentForm: other }, 'once read'],
  ['replaces the result of an earlier try at once', { sentForm }, { sentForm }, 'now'],
  ['replaces a failed load at once by the result of a save', { sentForm }, { loadSubject: list }, 'now'],
  ['replaces the result of a save at once by a message about missing input', {}, { sentForm }, 'now'],
])('whenToShow() %s', (_, next, current, turn) => {
  expect(whenToShow(next, current)).toBe(turn);
});

it('toast() shows a message about a failed load only after the toast about a save has closed', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  messages.toast('Saved', 500, { sentForm });
  messages.toast('List not loaded', 60_000, { loadSubject: list });
  messages.toast('Counts not loaded', 60_000, { loadSubject: other });
  messages.toast('Elsewhere', 60_000, { loadSubject: {}, onlyAtUrl: `${location.pathname}?other` });
  await until(() => expect(shown()).toEqual(['Saved']));
  messages.closeErrorsAbout(other);
  await until(() => expect(shown()).toEqual(['List not loaded']));
  messages.closeErrorsAbout(list);
  await until(() => expect(shown()).toEqual([]));
});

it('toast() shows the same message again when it is repeated', async () => {
  const toast = () => document.querySelector('ion-toast');
  const messages = TestBed.inject(Messages);
  messages.toast('Enter the name', 60_000);
  await until(() => expect(toast()).not.toBeNull());
  const first = toast();
  messages.toast('Enter the name', 60_000);
  await until(() => expect(toast()).not.toBe(first));
  await until(() => expect(toast()?.message).toBe('Enter the name'));
});

it('toast() skips a message about missing input right after a successful save', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  const typed = signal(false);
  const save = () =>
    messages.toast('Saved', 60_000, { sentForm: { hasUnsavedChanges: typed }, outcome: 'success' });
  save();
  messages.toast('Please add comment.', 60_000);
  await until(() => expect(shown()).toEqual(['Saved']));
  typed.set(true);
  messages.toast('Please take a photo.', 60_000);
  await until(() => expect(shown()).toEqual(['Please take a photo.']));
  typed.set(false);
  save();
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1500);
  messages.toast('Please add comment.', 60_000);
  await until(() => expect(shown()).toEqual(['Please add comment.']));
});

it('confirm() shows one question after a double tap', async () => {
  const messages = TestBed.inject(Messages);
  messages.toast('Not saved', 9000);
  const answers = [messages.confirm('Week off', 'Grant it?'), messages.confirm('Week off', 'Grant it?')];
  expect(await answers[1]).toBeUndefined();
  await until(() => expect(document.querySelector('ion-toast')).toBeNull());
  await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
  expect(await answers[0]).toBe(true);
  expect(document.querySelector('ion-alert')).toBeNull();
});

it('an error toast with a Dismiss button stays open after a tap elsewhere', async () => {
  const toast = () => document.querySelector('ion-toast');
  const touch = () => document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  const messages = TestBed.inject(Messages);
  messages.toast('Saved', 60_000, { hasDismissButton: true, outcome: 'success' });
  await until(() => expect(toast()).not.toBeNull());
  await until(() => {
    touch();
    expect(toast()).toBeNull();
  });
  messages.toast('Lost', 60_000, { hasDismissButton: true, outcome: 'failure' });
  await until(() => expect(toast()).not.toBeNull());
  const dismissed = vi.fn();
  toast()!.addEventListener('ionToastWillDismiss', dismissed);
  // Wait until the user has had time to read the error. Even then, a touch must not close it.
  await new Promise((done) => setTimeout(done, 1300));
  touch();
  await new Promise((done) => setTimeout(done, 100));
  expect(dismissed).not.toHaveBeenCalled();
  messages.closeToast();
  await until(() => expect(toast()).toBeNull());
});

it('a toast is placed below the focused field', async () => {
  const page = document.createElement('main');
  page.innerHTML = `<ion-header style="display: block; height: 56px"></ion-header>
    <ion-content><div class="app-form"><p>Name <input /></p></div></ion-content>`;
  document.body.prepend(page);
  const field = page.querySelector('input')!;
  field.focus();
  TestBed.inject(Messages).toast('Enter the name', 60_000);

  const toast = () => document.querySelector('ion-toast');
  const text = () => toast()!.shadowRoot!.querySelector('.toast-wrapper')!;
  const edge = field.getBoundingClientRect().bottom;
  await until(() => expect(text().getBoundingClientRect().top).toBeGreaterThanOrEqual(edge));
  const type = () => field.dispatchEvent(new Event('input', { bubbles: true }));
  type();
  expect(toast()).not.toBeNull();
  await until(() => {
    type();
    expect(toast()).toBeNull();
  });
  page.remove();
});
