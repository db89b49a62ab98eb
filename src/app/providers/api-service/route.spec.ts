import { route } from './route';

describe('route', () => {
  it.each([
    [7, 'tickets/7/history'],
    ['a/b?c#d', 'tickets/a%2Fb%3Fc%23d/history'],
    ['..', 'tickets/-/history'],
    ['.', 'tickets/-/history'],
    ['..x', 'tickets/..x/history'],
    [undefined, 'tickets//history'],
  ])('encodes the value %j', (value, path) => {
    const rte = route`tickets/${value}/history`;
    expect(rte).toBe(path);
    expect(new URL(rte, 'https://town.example/').pathname).toBe(`/${path}`);
  });
});
