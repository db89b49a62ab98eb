import { signal } from '@angular/core';
import { FormParts } from './form-parts';

it('keeps what the user types before the draft is back, also under a symbol', () => {
  const number = Symbol('number');
  const record = signal({ owner: { [number]: '1', checksum: '#1', phone: '1' } });
  const parts = new FormParts({ record });
  parts.begin(String);
  record.set({ owner: { [number]: '2', checksum: '#2', phone: '1' } });
  parts.restore({ record: { owner: { checksum: '#1', phone: '9' } } });
  expect(record()).toEqual({ owner: { [number]: '2', checksum: '#2', phone: '9' } });
});
