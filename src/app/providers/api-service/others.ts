/**
 * What goes out and stores something, but is no record that colleagues share, each with its reason. Everything else is
 * sent by `Records`, which reads the record first; a test holds that.
 */
export const OTHERS = {
  'auth2/admin/update/password': 'only the user knows it',
  'admin/app/user/change-password': 'only the user knows it',
  'wrkMnt/tckt': 'the timeline is told of photos that are stored already',
} as const;

export type Other = keyof typeof OTHERS;
