import { originOf } from './origin';

it('names where an address leads, whatever stands in its place holders', () => {
  const origins = {
    'https://town.example': 'https://town.example',
    'http://town.example:4801/tiles/{z}/{x}/{y}.png': 'http://town.example:4801',
    'https://town.example/tile?x={x}&y={y}&z={z}': 'https://town.example',
    'https://town.example/tiles/v1-{z}-{x}-{y}.png': 'https://town.example',
    'https://{s}.tiles.example/{z}/{x}/{y}.png': 'https://*.tiles.example',
    'https://mt{s}.tiles.example:8443/vt?x={x}': 'https://*.tiles.example:8443',
    'https://a.mt{s}-in.tiles.example/{z}': 'https://*.tiles.example',
    'Tidora https://town.example': '',
    true: '',
  };
  expect(Object.keys(origins).map(originOf)).toEqual(Object.values(origins));
});
