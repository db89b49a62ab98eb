import type {
  MenuItem,
  PositionItem,
  SvmItem,
  UserRecord,
} from '../src/app/providers/api-service/session.records.ts';

/** One person who can log in. */
export interface Account {
  name: string;
  phone: string;
  password: string;
  token: string;
  /** the user record of the position logged in last, else of the first one */
  record: UserRecord;
  /** the user record of each position */
  positions: UserRecord[];
}

const PASSWORD = 'demo1234';
export const CODE = '1234';

/** The town of all samples. */
export const TOWN = { ulb_id: 51, ulb_nm: 'Nandipura', dstrt_id: 7, lorq_ulb_id: 951, lorq_dstrct_id: 907 };

/** All towns of the state. */
export const TOWNS = ['Nandipura', 'కొత్తపేట', 'Sagaram', 'Devanagar'].map((ulb_nm, i) => ({
  ulb_id: TOWN.ulb_id + i,
  ulb_nm,
}));

/** The town's secretariats. */
export const SECRETARIATS: SvmItem[] = ['Gandhi Nagar', 'పాత బస్తీ', 'Lake View', 'Station Road'].map(
  (name, i) => ({
    svm_id: 501 + i,
    svm_nm: `${name}-${i + 1}`,
    svm_qdrn_cd: `2100${501 + i}`,
    pstn_id: 8001 + i,
  }),
);

const ROLES = {
  secretary: { rle_id: 31, rle_nm: 'Ward Sanitation Secretary', rle_shrt_cd: 'WSS', hrchy_id: 1 },
  commissioner: { rle_id: 23, rle_nm: 'Municipal Commissioner', rle_shrt_cd: 'MC', hrchy_id: 2 },
  state: { rle_id: 1000013, rle_nm: 'State Waste Officer', rle_shrt_cd: 'SWO', hrchy_id: 4 },
  plant: { rle_id: 1000012, rle_nm: 'Plant Operator', rle_shrt_cd: 'PO', hrchy_id: 2 },
};

/** Where each kind of position works: a secretary in one secretariat, others in the whole town. */
function position(usr_id: number, fst_nm: string, role: keyof typeof ROLES, svm?: SvmItem): UserRecord {
  const svms = svm ? [svm] : role === 'commissioner' ? SECRETARIATS : [];
  return {
    user: {
      usr_id,
      fst_nm,
      lst_nm: role === 'plant' ? 'Nandipura Compost Plant' : undefined,
      chnge_pwd_in: 0,
      pstn_id: svm?.pstn_id ?? 8100 + usr_id,
      roles: { ...ROLES[role], rte_id: 1, bsms_add_in: 1, abc_add_in: 1 },
      lctn: {
        ...(role === 'state' ? {} : TOWN),
        ...svm,
        wrd_id: svm ? svm.svm_id - 490 : undefined,
        svmData: svms,
      },
    },
    clnts: [{ ulb_id: TOWN.ulb_id }],
  };
}

function account(name: string, phone: string, positions: UserRecord[]): Account {
  const PstnsList = positions.map(({ user }): PositionItem => ({
    pstn_id: user.pstn_id!,
    pstn_nm: `${user.roles!.rle_nm}, ${user.lctn!.svm_nm ?? TOWN.ulb_nm}`,
    rle_nm: user.roles!.rle_nm,
    hrchy_id: user.roles!.hrchy_id,
    svm_nm: user.lctn!.svm_nm,
    ulb_nm: TOWN.ulb_nm,
    type: 'Municipality',
  }));
  const { usr_id } = positions[0].user;
  const payload = {
    PstnsList,
    usr_id,
    user_name: positions[0].user.fst_nm,
    org_usr_rle_nm: positions[0].user.roles!.rle_nm,
  };
  const token = `sandbox.${Buffer.from(JSON.stringify(payload)).toString('base64')}.${name}`;
  for (const record of positions) {
    record.PstnsList = PstnsList;
    record.user.lctn!.usr_nm = name;
  }
  return { name, phone, password: PASSWORD, token, positions, record: positions[0] };
}

function newcomer(name = 'newcomer'): Account {
  const record = position(16, 'Sunil Rao', 'secretary', SECRETARIATS[2]);
  record.user.chnge_pwd_in = 1;
  return account(name, '9000000016', [record]);
}

export const ACCOUNTS: Account[] = [
  account('secretary', '9000000011', [position(11, 'Lakshmi Devi', 'secretary', SECRETARIATS[0])]),
  account('officer', '9000000012', [
    position(12, 'రవి కుమార్', 'secretary', SECRETARIATS[1]),
    position(12, 'రవి కుమార్', 'secretary', SECRETARIATS[3]),
    position(12, 'రవి కుమార్', 'commissioner'),
  ]),
  account('commissioner', '9000000013', [position(13, 'Meera Nair', 'commissioner')]),
  account('state', '9000000014', [position(14, 'Arjun Das', 'state')]),
  account('plant', '9000000015', [position(15, 'Joseph Pinto', 'plant')]),
  newcomer(),
];

/** Nobody is new twice, so every name that begins with "newcomer" is one more of them. */
export function accountNamed(name: string): Account | undefined {
  const known = ACCOUNTS.find((account) => account.name === name);
  if (known || !name.startsWith('newcomer')) return known;
  const another = newcomer(name);
  ACCOUNTS.push(another);
  return another;
}

/** Who sent a request, by the name at the end of the token. */
export function accountOf(token: string | undefined): Account | undefined {
  return accountNamed(token?.split('.')[2] ?? '');
}

/** The side menu of a position. */
export function menuOf({ user }: UserRecord): MenuItem[] {
  const leaf = (
    mnu_itm_id: number,
    mnu_itm_nm: string,
    mnu_itm_url_tx: string,
    mnu_itm_icn_tx = 'ellipse',
  ) => ({
    mnu_itm_id,
    mnu_itm_nm,
    mnu_itm_url_tx,
    mnu_itm_icn_tx,
  });
  const home = { 1000012: '/wastemanagment/selectplant', 1000013: '/wastemanagment/state-home' }[
    user.roles!.rle_id
  ];
  return [
    ...(home ? [leaf(1, 'Waste Plants', home, 'business')] : []),
    leaf(2, 'Home', '/app/tabs/tickets', 'home'),
    leaf(3, 'Grievances', '/app/tabs/grievances', 'ticket'),
    {
      prnt_mnu_itm_id: 10,
      prnt_mnu_itm_nm: 'Monitoring',
      children: [
        leaf(11, 'Counts', '/app/tabs/home'),
        leaf(12, 'Construction Records', '/app/tabs/tavrol'),
        leaf(13, 'Black Spots', '/BlackSpotMonitoring'),
      ],
    },
    leaf(4, 'Profile', '/app/tabs/profile', 'person'),
    leaf(5, 'About', '/app/tabs/about', 'information-circle'),
  ];
}
