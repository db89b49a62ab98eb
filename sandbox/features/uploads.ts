import type { Api } from '../api.ts';
import { keepPhoto } from '../photos.ts';

export default (api: Api) => api.post('support/upload/image', ({ body }) => keepPhoto(body.img));
