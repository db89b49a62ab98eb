import { Loadable } from '@app/providers/loadable';
import { OptionsByKey } from '@app/ui/fields/fields';
import { createNewApartmentForm, toRoadOptions } from './apartments';

const LAKE_ROAD = { rd_id: 7, rd_nm: 'Lake Road', wrd_id: 3 };

it('createNewApartmentForm() sends the building only when its road is loaded', () => {
  const roads = new Loadable<OptionsByKey>({});
  const { requiredList, request } = createNewApartmentForm(roads);
  const chosen = { name: 'Rose Court', rd_id: '7' };
  expect(requiredList!({ name: 'Rose Court' })).toBeUndefined();
  expect(requiredList!(chosen)!.findValue()).toBeUndefined();

  roads.setData(toRoadOptions([LAKE_ROAD]));
  expect(requiredList!(chosen)!.findValue()).toBe(LAKE_ROAD);
  expect(request(chosen, { owner: {}, location: {} } as never)[1]).toMatchObject({ rd_id: LAKE_ROAD });
});
