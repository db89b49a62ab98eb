import { Loadable } from '@app/providers/loadable';
import { Choices } from '@app/ui/fields/fields';
import { newProperty, roadChoices } from './apartments';

const LAKE_ROAD = { rd_id: 7, rd_nm: 'Lake Road', wrd_id: 3 };

it('sends no new building without the road that was chosen for it', () => {
  const roads = new Loadable<Choices>({});
  const { requiredList, request } = newProperty(roads);
  const chosen = { name: 'Rose Court', rd_id: '7' };
  expect(requiredList!({ name: 'Rose Court' })).toBeUndefined();
  expect(requiredList!(chosen)!.its()).toBeUndefined();

  roads.setData(roadChoices([LAKE_ROAD]));
  expect(requiredList!(chosen)!.its()).toBe(LAKE_ROAD);
  expect(request(chosen, { owner: {}, at: {} } as never)[1]).toMatchObject({ rd_id: LAKE_ROAD });
});
