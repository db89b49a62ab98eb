import { PHONE } from './phone';

describe('PHONE', () => {
  it.each([
    ['9876543210', true],
    ['+91-9876543210', true],
    ['+91 9876543210', true],
    ['987654321', false],
    ['98765432101', false],
    ['+9876543210', false],
    ['+91--9876543210', false],
    ['+1234-9876543210', false],
  ])('takes %s: %s', (text, takes) => expect(PHONE.test(text)).toBe(takes));
});
