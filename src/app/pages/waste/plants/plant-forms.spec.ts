import type { PlantDetails } from './plants.records';
import { plantForm } from './plant-forms';

const PLANT = { plnt_id: 7, plnt_type_id: 3, cpcty_ct: 40, adrs_tx: 'Canal Road' } as PlantDetails;

it("sends the user's changes over the plant as it is by now, also one that is set back after a lost reply", async () => {
  let stored = { ...PLANT, adrs_tx: 'Canal Road 12' };
  const form = plantForm(PLANT, async () => stored);
  const send = async (cpcty_ct: number) => {
    const entered = { ...form.record, cpcty_ct };
    await form.missing!(entered);
    return form.request(entered, { at: {}, owner: {} })[1];
  };
  expect(await send(50)).toMatchObject({ cpcty_ct: 50, adrs_tx: 'Canal Road 12' });
  stored = { ...stored, cpcty_ct: 50 };
  expect(await send(40)).toMatchObject({ cpcty_ct: 40, adrs_tx: 'Canal Road 12' });
});
