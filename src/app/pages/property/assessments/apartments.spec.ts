import { Loadable } from '@app/providers/loadable';
import { Choices } from '@app/ui/fields/fields';
import { newProperty, roadChoices } from './apartments';

const LAKE_ROAD = { rd_id: 7, rd_nm: 'Lake Road', wrd_id: 3 };

it('sends no new building without the road that was chosen for it', () => {
  const roads = new Loadable<Choices>({});
  const { needs, request } = newProperty(roads);
  const chosen = { name: 'Rose Court', rd_id: '7' };
  expect(needs!({ name: 'Rose Court' })).toBeUndefined();
  expect(needs!(chosen)!.its()).toBeUndefined();

  roads.take(roadChoices([LAKE_ROAD]));
  expect(needs!(chosen)!.its()).toBe(LAKE_ROAD);
  expect(request(chosen, { owner: {}, at: {} } as never)[1]).toMatchObject({ rd_id: LAKE_ROAD });
});
