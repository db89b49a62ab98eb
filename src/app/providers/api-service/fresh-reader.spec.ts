import { FreshReader } from './fresh-reader';
import { ApiReply } from './session.records';

const refused = (status: number): ApiReply => ({ status, isError: true });
const found: ApiReply = { status: 200, data: { nm: 'now' } };

it.each([
  ['repeats the request', 'the server is overloaded', [refused(503), found], { nm: 'now' }, 2],
  ['repeats the request', 'a proxy limits the number of requests', [refused(429), found], { nm: 'now' }, 2],
  [
    'returns the fallback',
    'the server is overloaded twice',
    [refused(503), refused(503)],
    { nm: 'before' },
    2,
  ],
  ['returns undefined', 'the repeated request gets no reply', [refused(503), undefined], undefined, 2],
  ['returns the fallback', 'the server has an internal error', [refused(500)], { nm: 'before' }, 1],
])('FreshReader %s when %s', async (_, __, replies, expected, times) => {
  vi.useFakeTimers();
  const send = vi.fn(async () => replies.shift());
  const found = new FreshReader(send as never).get('benches/7', { fallback: { nm: 'before' } });
  await vi.advanceTimersByTimeAsync(1000);
  expect(await found).toEqual(expected);
  expect(send).toHaveBeenCalledTimes(times);
});
