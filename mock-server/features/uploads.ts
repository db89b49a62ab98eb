import type { Api } from '../api.ts';

/** `Api` has stored the photo already, and put its address into `img`. */
export default (api: Api) => api.change('support/upload/image', ({ body }) => body.img);
