import { noticesOf } from './notices';

describe('noticesOf()', () => {
  it('leaves out notices that the server marks with "NO DATA"', () => {
    const url = 'https://records.example/1.pdf';
    const none = { notice1: 'NO DATA', notice2: 'NO DATA' };
    expect(noticesOf(none)).toEqual([]);
    expect(noticesOf({ ...none, notice2: url, notice2_srvd_dt: 'No data' })).toEqual([
      { label: 'Notice-2:', url, issueDate: undefined },
    ]);
    expect(noticesOf({ ...none, notice1: 'No data', notice1_srvd_dt: 'NO DATA' })).toEqual([
      { label: 'Notice-1:', url: undefined, issueDate: 'NO DATA' },
    ]);
  });

  it("returns no link when the address isn't a web address", () => {
    const [notice] = noticesOf({ notice1: 'javascript:alert(1)', notice2: 'NO DATA' });
    expect(notice.url).toBeUndefined();
  });
});
