import { TestBed } from '@angular/core/testing';
import { encodeRecord } from '../api-service/base64';
import { needsSession } from './needs-session';

describe('needsSession', () => {
  const UsrDtls = encodeRecord({ user: { usr_id: 7 } });

  it.each([
    ['stops who is not logged in', {}, false],
    ['stops who has to choose a position or a new password first', { UsrDtls }, false],
    ['lets a position pass', { UsrDtls, pstnLgn: '1' }, true],
    ['lets a login by code alone pass', { UsrDtls, mnuDtls: encodeRecord([]) }, true],
  ])('%s', (_, stored, passes) => {
    Object.assign(localStorage, stored);
    const answer = TestBed.runInInjectionContext(() => needsSession({}, [], {} as never));
    expect(answer === true).toBe(passes);
  });
});
