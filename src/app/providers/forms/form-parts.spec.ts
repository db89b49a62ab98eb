import { signal } from '@angular/core';
import { FormParts } from './form-parts';

it('FormParts.restore() keeps typed values that have a symbol as their key', () => {
  const number = Symbol('number');
  const record = signal({ owner: { [number]: '1', checksum: '#1', phone: '1' } });
  const parts = new FormParts({ record });
  parts.noteInitialValues(String);
  record.set({ owner: { [number]: '2', checksum: '#2', phone: '1' } });
  parts.restore({ record: { owner: { checksum: '#1', phone: '9' } } });
  expect(record()).toEqual({ owner: { [number]: '2', checksum: '#2', phone: '9' } });
});
