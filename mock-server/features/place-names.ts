import type { NamedLocation } from '@app/providers/position/location-fetch.records';
import { SECRETARIATS, TOWN } from '../accounts.ts';
import type { Api } from '../api.ts';

/** Tells in which secretariat a location is. Secretariats follow one another from west to east. */
export default (api: Api) =>
  api.post('CmsnrVst/getlatlong', ({ body }: { body: NamedLocation }) => {
    const { svm_nm } = SECRETARIATS[Math.floor(Math.abs(body.longitude) * 200) % SECRETARIATS.length];
    return [{ ulb_nm: TOWN.ulb_nm, svm_nm }];
  });
