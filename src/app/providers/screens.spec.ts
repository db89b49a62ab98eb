import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Session } from './api-service/session';
import { Screens } from './screens';

it('brings back the record of a screen, until it is opened anew or somebody else logs in', async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const screens = TestBed.inject(Screens);
  const record = () => screens.recordOf('/app/list');

  await screens.open('app/list', { svm: 501 });
  await screens.open('/ticket?id=7');
  expect(screens.recordOf('/ticket')).toBeUndefined();
  await screens.navigateBack('/app/list');
  expect(record()).toEqual({ svm: 501 });
  await screens.open('/ticket?id=8');
  await screens.openRoot('/app/list');
  expect(record()).toBeUndefined();

  await screens.open('app/list', { svm: 501 });
  TestBed.inject(Session).clear();
  expect(record()).toBeUndefined();
  await screens.openRoot('/login');
  await screens.navigateBack(['app', 'list']);
  expect(record()).toBeUndefined();
});
