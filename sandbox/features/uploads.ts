import type { Api } from '../api.ts';

/** Returns the address of a posted photo. `Api` has stored the photo and put its address into `img`. */
export default (api: Api) => api.change('support/upload/image', ({ body }) => body.img);
