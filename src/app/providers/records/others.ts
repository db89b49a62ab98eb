/**
 * Routes that store something other than a record that colleagues share, such as a password, each with the reason. Only
 * these are sent with `Records.send()`. Everything else is saved with `add()` or `change()` of `Records`, which re-read
 * the record first. A test in e2e/sendings.spec.ts finds requests that bypass `Records`.
 */
export const OTHERS = {
  'admin/app/user/change-password': 'only the user knows it',
  'auth2/admin/update/password': 'only the user knows it',
  'auth2/admin/Position/login': 'a login begins a session',
  'auth2/admin/login/moblenum': 'a login begins a session',
  'auth2/ss/app/otp': 'a code goes to the phone, once more if need be',
  'support/upload/image': 'a photo is no record until one names it',
  'wrkMnt/tckt': "the server's own log of a change that is saved",
} as const;

export type Other = keyof typeof OTHERS;
