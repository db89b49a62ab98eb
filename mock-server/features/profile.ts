import type { DistrictSupportContact } from '@app/pages/start/login/support/support.records';
import type { UserProfileRow } from '@app/pages/start/profile/profile.records';
import { ONE_TIME_CODE } from '../accounts.ts';
import type { Account } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api } from '../api.ts';
import type { MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [{ name: 'Profile', address: '/app/tabs/profile', icon: 'person' }];

const SUPPORT_CONTACTS: DistrictSupportContact[] = [
  { dstrt_nm: 'Arkavati', sprt_mble_ph: '9000000101', sprt_mble_ph_shft_2: '9000000102' },
  { dstrt_nm: 'Devagiri', sprt_mble_ph: '9000000103' },
  { dstrt_nm: 'Kanaka Puram', sprt_mble_ph: '', sprt_mble_ph_shft_2: '9000000104' },
  { dstrt_nm: 'నీలగంగ', sprt_mble_ph: '9000000105', sprt_mble_ph_shft_2: '9000000106' },
  { dstrt_nm: 'Sagara Theeram' },
  { dstrt_nm: 'Vanasthali', sprt_mble_ph: '9000000107' },
];

/** E-mail addresses that users have changed, by account name. */
const mailAddresses = new Map<string, string>();

const profileOf = ({ name, phone, record }: Account): UserProfileRow => ({
  usr_id: record.user.usr_id,
  fst_nm: record.user.fst_nm!,
  mble_ph: phone,
  eml_tx: mailAddresses.get(name) ?? `${name}@nandipura.example`,
});

export default (api: Api) =>
  api
    .get('support/district/list', () => SUPPORT_CONTACTS)
    .get('admin/web/user/profile', ({ account }) => [profileOf(account)])
    .change('admin/app/user/profile', ({ account, body }) => {
      account.phone = String(body.mble_ph);
      mailAddresses.set(account.name, body.eml_tx ?? '');
      for (const { user } of account.positions) user.fst_nm = body.usrnm;
      return [profileOf(account)];
    })
    .post('open/verify-otp', ({ body }) => body.otp === ONE_TIME_CODE || new Refusal('Invalid OTP', 411))
    .change('admin/app/user/change-password', ({ account, body }) => {
      if (body.current_password !== account.password) throw new Refusal('The current password is wrong');
      account.password = body.new_password;
    });
