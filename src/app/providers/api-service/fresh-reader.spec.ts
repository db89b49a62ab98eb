import { FreshReader } from './fresh-reader';
import { ApiReply } from './session.records';

const refused = (status: number): ApiReply => ({ status, isError: true });
const found: ApiReply = { status: 200, data: { nm: 'now' } };

it.each([
  ['is asked again', 'a busy server', [refused(503), found], { nm: 'now' }, 2],
  ['is asked again', 'a proxy that counts requests', [refused(429), found], { nm: 'now' }, 2],
  ['has refused', 'a service that is down for good', [refused(503), refused(503)], { nm: 'before' }, 2],
  ['is lost', 'a busy server whose line breaks', [refused(503), undefined], undefined, 2],
  ['has refused', 'a server that never tells', [refused(500)], { nm: 'before' }, 1],
])('%s: %s', async (_, __, replies, expected, times) => {
  vi.useFakeTimers();
  const send = vi.fn(async () => replies.shift());
  const found = new FreshReader(send as never).get('benches/7', { or: { nm: 'before' } });
  await vi.advanceTimersByTimeAsync(1000);
  expect(await found).toEqual(expected);
  expect(send).toHaveBeenCalledTimes(times);
});
