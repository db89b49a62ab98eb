import type { Api } from '../api.ts';

/** Reports of the running app: taken and forgotten. */
export default (api: Api) =>
  api
    .post('admin/app/user/update/loging', () => null)
    .post('cityapp/admin/appusage', () => null)
    .post('alerts/update-app-last-refresh', () => null)
    .get('open/app/version-detail/:app/:version/:os', () => []);
