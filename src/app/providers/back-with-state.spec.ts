import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Session } from './api-service/session';
import { BackWithState } from './back-with-state';

it('brings back what a screen was opened with, until it is opened anew or somebody else logs in', async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const session = TestBed.inject(Session);
  session.storeRecord('UsrDtls', { user: { usr_id: 1 } });
  session.store('pstnLgn', '1');
  const nav = TestBed.inject(BackWithState);
  const state = () => TestBed.inject(Location).getState();

  await nav.navigateForward('app/list', { state: { svm: 501 } });
  await nav.navigateForward('/ticket?id=7');
  expect(state()).not.toHaveProperty('svm');
  await nav.navigateBack('/app/list');
  expect(state()).toHaveProperty('svm', 501);
  await nav.navigateForward('/ticket?id=8');
  await nav.navigateRoot('/app/list');
  await nav.navigateForward('/ticket?id=7');
  await nav.navigateBack(['app', 'list']);
  expect(state()).not.toHaveProperty('svm');

  await nav.navigateForward('app/list', { state: { svm: 501 } });
  session.dropPosition();
  await nav.navigateRoot('/login');
  await nav.navigateBack('/app/list');
  expect(state()).not.toHaveProperty('svm');
});
