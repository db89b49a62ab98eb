import { firstScreen } from './first-screen';

describe('firstScreen', () => {
  it.each([
    ['any role', { rle_id: 31 }, '/app/tabs/tickets'],
    ['no role', undefined, '/app/tabs/tickets'],
    ['a plant operator', { rle_id: 1000012 }, '/wastemanagment/selectplant'],
    ['a plant operator, as text', { rle_id: '1000012' }, '/wastemanagment/selectplant'],
    ['a state waste officer', { rle_id: 1000013 }, '/wastemanagment/state-home'],
    ['a role with a page of its own', { rle_id: 1000013, app_mnu_home_pg: 'parks' }, 'parks'],
    ['a role with an empty page', { rle_id: 31, app_mnu_home_pg: '' }, '/app/tabs/tickets'],
  ])('is known for %s', (_, roles, address) => {
    expect(firstScreen({ usr_id: 1, roles: roles as never })).toBe(address);
  });
});
