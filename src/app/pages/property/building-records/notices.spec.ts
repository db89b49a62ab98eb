import { noticesOf } from './notices';

describe('noticesOf', () => {
  it('tells a missing notice and a missing date by their own marks', () => {
    const url = 'https://records.example/1.pdf';
    const none = { notice1: 'NO DATA', notice2: 'NO DATA' };
    expect(noticesOf(none)).toEqual([]);
    expect(noticesOf({ ...none, notice2: url, notice2_srvd_dt: 'No data' })).toEqual([
      { label: 'Notice-2:', url, issued: undefined },
    ]);
    expect(noticesOf({ ...none, notice1: 'No data', notice1_srvd_dt: 'NO DATA' })).toEqual([
      { label: 'Notice-1:', url: undefined, issued: 'NO DATA' },
    ]);
  });

  it('opens web addresses only', () => {
    const [notice] = noticesOf({ notice1: 'javascript:alert(1)', notice2: 'NO DATA' });
    expect(notice.url).toBeUndefined();
  });
});
