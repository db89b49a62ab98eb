import type { Api } from '../api.ts';

/** Whatever is posted, its photos are kept already: this tells the address. */
export default (api: Api) => api.change('support/upload/image', ({ body }) => body.img);
