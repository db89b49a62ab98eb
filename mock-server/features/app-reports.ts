import type { Api } from '../api.ts';

/** Background requests, such as reports of the app's usage. The mock server ignores them. */
export default (api: Api) =>
  api
    .post('admin/app/user/update/loging', () => null)
    .post('cityapp/admin/appusage', () => null)
    .post('alerts/update-app-last-refresh', () => null)
    .get('open/app/version-detail/:app/:version/:os', () => []);
