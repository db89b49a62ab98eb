import { decodeRecord, encodeRecord } from './base64';

describe('decodeRecord()', () => {
  it('returns names in any script unchanged', () => {
    const record = { user: { fst_nm: 'రవి కుమార్', lctn: { svm_nm: 'పాత బస్తీ-2 – José' } } };
    expect(decodeRecord(encodeRecord(record))).toEqual(record);
  });

  it.each([
    ['reads a text that was stored byte by byte', btoa('{"a":"José"}'), { a: 'José' }],
    ['reads the Base64 alphabet for URLs', 'eyJhIjoi4LCV4LC-4LCu4LC_In0', { a: 'కామి' }],
    ['reads Base64 without padding', btoa('{"a":10}').replace(/=+$/, ''), { a: 10 }],
    ['returns undefined for null', null, undefined],
    ['returns undefined for a text that is not Base64', '{"a":1}', undefined],
    ['returns undefined for a text that is not JSON', btoa('hello'), undefined],
    ['returns undefined for a stored null', btoa('null'), undefined],
  ])('%s', (_, stored, record) => {
    expect(decodeRecord(stored)).toEqual(record);
  });
});
