import type { Api } from '../api.ts';

/** Returns the address of a posted photo. `Api` has already stored the photo, and put its address into the body. */
export default (api: Api) => api.change('support/upload/image', ({ body }) => body.img);
