import { stands } from './shared';

const PHOTO = [{ base64: 'data:image/jpeg;base64,AA', fl_name: '' }];
const AT_SERVER = [{ base64: '/uploads/9.jpg', fl_name: '' }];

it.each([
  ['with the reading that went with it', { photo: AT_SERVER, pH: 7.1 }, { photo: PHOTO, pH: 7.1 }, true],
  ['without that reading', { photo: AT_SERVER, pH: '' }, { photo: PHOTO, pH: 7.1 }, false],
  ['that went alone', { photo: AT_SERVER, pH: '' }, { photo: PHOTO }, true],
  ['where nothing was to change', { photo: AT_SERVER }, {}, undefined],
])(
  "a photo that looks like a colleague's has arrived, has not, or nobody can tell: %s",
  (_, now, to, expected) => {
    const sent = { rte: '', body: {}, photos: [], to };
    expect(stands({ values: (row: typeof now) => row }, now, sent)).toBe(expected);
  },
);
