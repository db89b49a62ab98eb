/**
 * Routes that store or send something, but no record that colleagues share, each with the reason. They are
 * called with `Records.send()` or `Api`. Everything else is saved with `Records.add()` or `Records.change()`:
 * a test in e2e/sendings.spec.ts makes sure of that.
 */
export const ROUTES_WITHOUT_SHARED_RECORD = {
  'admin/app/user/change-password': 'only the user knows it',
  'auth2/admin/update/password': 'only the user knows it',
  'auth2/admin/Position/login': 'a login begins a session',
  'auth2/admin/login/moblenum': 'a login begins a session',
  'auth2/ss/app/otp': 'a code goes to the phone, once more if need be',
  'support/upload/image': 'a photo is no record until one names it',
  'wrkMnt/tckt': "the server's own log of a change that is saved",
} as const;

export type RouteWithoutSharedRecord = keyof typeof ROUTES_WITHOUT_SHARED_RECORD;
