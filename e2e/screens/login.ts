import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/forgetpasswrd', '-', 'Send OTP'],
  ['/login', '-', 'Generate OTP'],
  ['/login/updatepassword', 'newcomer', 'UPDATE PASSWORD'],
  ['/otp?user=1&phonenumber=9000000011', '-', 'OTP Verification'],
  ['/pstn', 'officer', 'Station Road-4'],
  ['/update', '-', 'Version :2.4', { record: { vrsn_id: '2.4', shw_skp_btn_in: 1 } }],
  ['/userlogin', '-', 'Employee login'],
  ['/userlogin', '-', 'Kanaka Puram', { taps: ['Support'] }],
  ['/userlogin', '-', 'Send OTP', { taps: ['Login with Mobile Number?'] }],
];
