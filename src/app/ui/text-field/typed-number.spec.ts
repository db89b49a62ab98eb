import { typedNumber } from './typed-number';

it.each([
  ['1,200', '1200', true],
  ['12,000', '12000', true],
  ['1,20,000', '120000', true],
  ['12,34,56,789', '123456789', true],
  ['1,234,567', '1234567', true],
  ['1,200.5', '1200.5', true],
  ['-1,200', '-1200', true],
  ['0,5', '0.5', false],
  ['0,125', '0.125', false],
  ['0,5000', '0.5000', false],
  ['1,5', '1.5', false],
  ['12,25', '12.25', false],
  ['7', '7', false],
  ['1200.5', '1200.5', false],
])('reads "%s" as %s', (typed, text, grouped) => {
  expect(typedNumber(typed)).toEqual({ text, grouped });
});

it.each([
  '1,2345',
  '1,20,00',
  '12,3456',
  '1,',
  ',5',
  '1,2,3',
  '1,20.5',
  '0,200,000',
  '1234,567',
  'many, many',
])('leaves "%s" to whoever typed it', (typed) =>
  expect(typedNumber(typed)).toEqual({ text: typed, grouped: false }),
);
