import { linkOf } from './payments';

it('opens pages and payment apps, and runs nothing', () => {
  const good = ['https://gateway.example/r/1', '/uploads/receipt.pdf', 'upi://pay?am=300'];
  const bad = ['javascript:alert(1)', ' javascript:alert(1)', 'data:text/html,x', '', undefined];
  expect([...good, ...bad].filter(linkOf)).toEqual(good);
});
