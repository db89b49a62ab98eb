import { decodeRecord, encodeRecord } from './base64';

describe('stored records', () => {
  it('keep names in any script', () => {
    const record = { user: { fst_nm: 'రవి కుమార్', lctn: { svm_nm: 'పాత బస్తీ-2 – José' } } };
    expect(decodeRecord(encodeRecord(record))).toEqual(record);
  });

  it.each([
    ['a text stored byte by byte', btoa('{"a":"José"}'), { a: 'José' }],
    ['the alphabet of addresses', 'eyJhIjoi4LCV4LC-4LCu4LC_In0', { a: 'కామి' }],
    ['no closing signs', btoa('{"a":10}').replace(/=+$/, ''), { a: 10 }],
    ['nothing', null, undefined],
    ['no Base64', '{"a":1}', undefined],
    ['no record', btoa('hello'), undefined],
    ['an empty record', btoa('null'), undefined],
  ])('are read from %s', (_, stored, record) => {
    expect(decodeRecord(stored)).toEqual(record);
  });
});
