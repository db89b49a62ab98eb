import type { Api } from '../api.ts';

/** Returns the address of a posted photo, which `Api` has stored. */
export default (api: Api) => api.change('support/upload/image', ({ body }) => body.img);
