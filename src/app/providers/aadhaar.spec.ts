import { checksumOf, withoutAadhaar } from './aadhaar';

const NUMBER = '123412341234';
const owner = (aadhaar_nu: string) => ({ ownr_nm: 'Sita', aadhaar_nu });

it('withoutAadhaar() removes the Aadhaar numbers from nested records and JSON texts', () => {
  const [photo, others] = [new Blob(['photo']), { note: NUMBER, list: [1, null] }];
  const value = { photo, others, body: { owners: [owner(NUMBER)] }, entered: JSON.stringify(owner(NUMBER)) };
  const stored = withoutAadhaar(value);
  expect(JSON.stringify([stored.body, stored.entered])).not.toContain(NUMBER);
  expect([stored.photo === photo, stored.others === others]).toEqual([true, true]);
  expect(withoutAadhaar(stored)).toBe(stored);
});

it('withoutAadhaar() returns a different checksum when a digit is changed or two digits are swapped', () => {
  const { aadhaar_nu } = withoutAadhaar(owner(NUMBER));
  const digits = [...NUMBER];
  for (const [i, digit] of digits.entries())
    for (const [j, other] of digits.entries()) {
      const wrong = digits.with(i, `${(Number(digit) + 1 + (j % 9)) % 10}`).join('');
      const swapped = digits.with(i, other).with(j, digit).join('');
      for (const corrected of [wrong, swapped])
        expect(withoutAadhaar(owner(corrected)).aadhaar_nu === aadhaar_nu, corrected).toBe(
          corrected === NUMBER,
        );
    }
  expect(withoutAadhaar(owner(NUMBER.slice(1)))).toEqual(owner('#'));
});

it('withoutAadhaar() removes an Aadhaar number from a JSON text even if the number contains a quotation mark', () => {
  expect(withoutAadhaar(JSON.stringify(owner('1234"5678\\')))).toBe(JSON.stringify(owner('#')));
});

it('checksumOf() appends "+" when another Aadhaar number has the same checksum', () => {
  const [one, other] = [NUMBER, `${Number(NUMBER) + 9973}`].map((number) => checksumOf(number));
  expect(other).toBe(`${one}+`);
  expect(checksumOf(NUMBER)).toBe(one);
});
