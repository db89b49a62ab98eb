import { TestBed } from '@angular/core/testing';
import { encodeRecord } from '../api-service/base64';
import { needsSession } from './login-guards';

describe('needsSession', () => {
  const UsrDtls = encodeRecord({ user: { usr_id: 7 } });

  it.each([
    ['redirects users who are not logged in', {}, false],
    ['redirects users who have not selected a position', { UsrDtls }, false],
    ['opens the screen for users with a position', { UsrDtls, pstnLgn: '1' }, true],
    ['opens the screen after a login by code', { UsrDtls, mnuDtls: encodeRecord([]) }, true],
  ])('the guard %s', (_, stored, passes) => {
    Object.assign(localStorage, stored);
    const answer = TestBed.runInInjectionContext(() => needsSession({}, [], {} as never));
    expect(answer === true).toBe(passes);
  });
});
