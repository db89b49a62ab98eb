import type { Api } from '../api.ts';

/** Routes for what the app reports in the background, such as its usage. The stand-in server ignores it. */
export default (api: Api) =>
  api
    .post('admin/app/user/update/loging', () => null)
    .post('cityapp/admin/appusage', () => null)
    .post('alerts/update-app-last-refresh', () => null)
    .get('open/app/version-detail/:app/:version/:os', () => []);
