import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { Messages, turnOf } from './messages';

it('shows each outcome in place of the one before, and none twice', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  messages.offer('Update available!', 'Reload');
  messages.toast('Not saved', 9000);
  messages.toast('Not loaded', 9000);
  messages.toast('Not loaded', 9000);
  await until(() => expect(shown()).toEqual(['Update available!', 'Not loaded']));
});

const [sent, other, list] = [{}, {}, {}];

it.each([
  ['what could not be loaded', { unloaded: list }, 'the outcome of what was sent', { sent }, 'after it'],
  ['what could not be loaded', { unloaded: list }, 'what is missing', {}, 'after it'],
  ['what could not be loaded', { unloaded: list }, 'another such', { unloaded: other }, 'now'],
  ['what could not be loaded', { unloaded: list }, 'nothing', undefined, 'now'],
  ['an outcome', { sent }, 'that of something else', { sent: other }, 'once read'],
  ['an outcome', { sent }, 'that of an earlier try', { sent }, 'now'],
  ['an outcome', { sent }, 'what could not be loaded', { unloaded: list }, 'now'],
  ['what is missing', {}, 'an outcome', { sent }, 'now'],
])('tells %s %o after %s %o: %s', (_, next, __, current, turn) => {
  expect(turnOf(next, current)).toBe(turn);
});

it('tells a failed load after what was saved, unless it has come meanwhile, and as long as it fails', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  messages.toast('Saved', 500, { sent });
  messages.toast('List not loaded', 60_000, { unloaded: list });
  messages.toast('Counts not loaded', 60_000, { unloaded: other });
  messages.toast('Elsewhere', 60_000, { unloaded: {}, at: `${location.pathname}?other` });
  await until(() => expect(shown()).toEqual(['Saved']));
  messages.succeeded(other);
  await until(() => expect(shown()).toEqual(['List not loaded']));
  messages.succeeded(list);
  await until(() => expect(shown()).toEqual([]));
});

it('shows the same message anew, for its full time', async () => {
  const toast = () => document.querySelector('ion-toast');
  const messages = TestBed.inject(Messages);
  messages.toast('Enter the name', 60_000);
  await until(() => expect(toast()).not.toBeNull());
  const first = toast();
  messages.toast('Enter the name', 60_000);
  await until(() => expect(toast()).not.toBe(first));
  await until(() => expect(toast()?.message).toBe('Enter the name'));
});

it('says nothing about what is missing after the second of two quick taps on what was saved', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  const typed = signal(false);
  const save = () => messages.toast('Saved', 60_000, { sent: { unsaved: typed }, outcome: 'success' });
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

it('asks once, however often it is tapped, in place of the outcome before', async () => {
  const messages = TestBed.inject(Messages);
  messages.toast('Not saved', 9000);
  const answers = [messages.confirm('Week off', 'Grant it?'), messages.confirm('Week off', 'Grant it?')];
  expect(await answers[1]).toBeUndefined();
  await until(() => expect(document.querySelector('ion-toast')).toBeNull());
  await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
  expect(await answers[0]).toBe(true);
  expect(document.querySelector('ion-alert')).toBeNull();
});

it('lets what has a button give way to the next touch as well, but no failure', async () => {
  const toast = () => document.querySelector('ion-toast');
  const touch = () => document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  const messages = TestBed.inject(Messages);
  messages.toast('Saved', 60_000, { dismiss: true, outcome: 'success' });
  await until(() => expect(toast()).not.toBeNull());
  await until(() => {
    touch();
    expect(toast()).toBeNull();
  });
  messages.toast('Lost', 60_000, { dismiss: true, outcome: 'failure' });
  await until(() => expect(toast()).not.toBeNull());
  const dismissed = vi.fn();
  toast()!.addEventListener('ionToastWillDismiss', dismissed);
  // Wait until the user has had time to read the error. Even then, a touch must not close it.
  await new Promise((done) => setTimeout(done, 1300));
  touch();
  await new Promise((done) => setTimeout(done, 100));
  expect(dismissed).not.toHaveBeenCalled();
  messages.clear();
  await until(() => expect(toast()).toBeNull());
});

it('covers no field that the user is at, and goes when they go on', async () => {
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
