import { ACCOUNTS, ONE_TIME_CODE, findAccountByName } from '../accounts.ts';
import type { Account } from '../accounts.ts';
import { createMenu } from '../menu.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';

/** The solutions of all captchas. A captcha's id is its position in this list, from 1. */
const captchas: number[] = [];

function captcha() {
  const [a, b] = [1, 1].map(() => 1 + Math.floor(Math.random() * 9));
  const cptch_id = captchas.push(a + b);
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 40" width="96" height="40"><path d="M0 28q24-30 48-8t48-10M0 8q30 30 96 18" fill="none" stroke="#b9c6c1" stroke-width="2"/><text x="48" y="28" text-anchor="middle" font-family="sans-serif" font-size="24" font-weight="700" fill="#1a211f">${a} + ${b}</text></svg>`;
  return { cptch_id, picture: `data:image/svg+xml;base64,${btoa(picture)}` };
}

function checkCaptcha({ captcha, captchaID }: { captcha: unknown; captchaID: number }) {
  if (Number(captcha) !== captchas[captchaID - 1]) throw new Refusal('Wrong captcha. Please try again.', 601);
}

function checkCode({ otp }: { otp: string }) {
  if (otp !== ONE_TIME_CODE) throw new Refusal('Invalid OTP', 411);
}

const requireAccountByName = (name: string) =>
  findAccountByName(String(name).trim().toLowerCase()) ?? refuse('Unknown user name');

const requireAccountByPhone = (phone: unknown) =>
  ACCOUNTS.find((account) => account.phone === String(phone)) ?? refuse('This number is not registered');

function refuse(message: string): never {
  throw new Refusal(message, 411);
}

function logIn(call: Call, account: Account) {
  call.account = account;
  return account.record;
}

function setPassword(account: Account, password: string) {
  account.password = password;
  for (const { user } of account.positions) user.chnge_pwd_in = 0;
}

const sendCode = (account: Account) => ({ otpID: Number(account.phone.slice(-4)) });

export default (api: Api) =>
  api
    .get('auth2/ss/login/capcha', () => {
      const { cptch_id, picture } = captcha();
      return { cptch_id, salt_ky: '', cptch_img_src_tx: picture };
    })
    .get('auth2/admin/login/captcha', () => {
      const { cptch_id, picture } = captcha();
      return { cptch_id, data: picture };
    })
    .post('auth2/admin/app/new/login', (call) => {
      checkCaptcha(call.body);
      const account = findAccountByName(call.body.username.trim().toLowerCase());
      if (account?.password !== call.body.password) refuse('Incorrect username or password.');
      return logIn(call, account!);
    })
    .change('auth2/admin/login/moblenum', ({ body }) => sendCode(requireAccountByPhone(body.phonenumber)))
    .post('auth2/admin/app/new/login/otp', (call) => {
      checkCode(call.body);
      return logIn(call, requireAccountByPhone(call.body.phonenumber));
    })
    .change('auth2/admin/Position/login', ({ account, body }) => {
      const record = account?.positions.find(({ user }) => user.pstn_id === body.position?.pstn_id);
      if (!record) return refuse('This position is not yours');
      account.record = record;
      return record;
    })
    .get('auth2/admin/app/menu', ({ me }) => (me ? createMenu(me) : refuse('Please log in')))
    .change('auth2/ss/app/otp', ({ account, body }) =>
      sendCode(account ?? requireAccountByPhone(body.phonenumber)),
    )
    .post('auth2/ss/app/validate-otp', (call) => {
      checkCode(call.body);
      return logIn(call, requireAccountByPhone(call.body.phno));
    })
    .change('auth2/admin/forgot-password/send-otp', ({ body }) => {
      checkCaptcha(body);
      return sendCode(requireAccountByName(body.username));
    })
    .change('auth2/admin/forgot-password/validate-otp', ({ body }) => {
      checkCode(body);
      setPassword(requireAccountByName(body.username), body.password);
    })
    .change('auth2/admin/send-username', ({ body }) => {
      checkCaptcha(body);
      return sendCode(requireAccountByPhone(body.phonenumber));
    })
    .post('auth2/admin/forgot-user/validate-otp', ({ body }) => checkCode(body))
    .change('auth2/admin/update/password', ({ account, body }) =>
      setPassword(account ?? refuse('Please log in'), body.password),
    );
