import type { PositionItem, SvmItem, UserRecord } from '@app/providers/api-service/session.records';

export interface Account {
  name: string;
  phone: string;
  password: string;
  token: string;
  /** the position that the user has chosen last */
  record: UserRecord;
  positions: UserRecord[];
}

const PASSWORD = 'demo1234';
export const ONE_TIME_CODE = '1234';

/** The town that most of the sample data belongs to. */
export const TOWN = { ulb_id: 51, ulb_nm: 'Nandipura', dstrt_id: 7, lorq_ulb_id: 951, lorq_dstrct_id: 907 };

export const TOWNS = ['Nandipura', 'కొత్తపేట', 'Sagaram', 'Devanagar'].map((ulb_nm, i) => ({
  ulb_id: TOWN.ulb_id + i,
  ulb_nm,
}));

/** Ids of the departments. */
export const SANITATION_DEPARTMENT = 1000003;
export const ENGINEERING_DEPARTMENT = 1000004;
export const PLANNING_DEPARTMENT = 1000005;

/** The secretariats of `TOWN`. */
export const SECRETARIATS: SvmItem[] = ['Gandhi Nagar', 'పాత బస్తీ', 'Lake View', 'Station Road'].map(
  (name, i) => ({
    svm_id: 501 + i,
    svm_nm: `${name}-${i + 1}`,
    svm_qdrn_cd: `2100${501 + i}`,
    pstn_id: 8001 + i,
  }),
);

/** Returns the secretariat for sample record `i`. The first gets half of all records, so its lists are long. */
export const sampleSecretariat = (i: number) => SECRETARIATS[i % 2 ? 0 : (i / 2) % SECRETARIATS.length];

export const ALL_SECRETARIATS = [
  ...SECRETARIATS.map((svm) => ({ ...TOWNS[0], ...svm })),
  ...TOWNS.slice(1).map((town, i) => ({ ...town, svm_id: 511 + i, svm_nm: 'Main Bazaar-1' })),
];

export type RoleName = keyof typeof ROLES;

const ROLES = {
  secretary: { rle_id: 31, rle_nm: 'Ward Sanitation Secretary', rle_shrt_cd: 'WSS', hrchy_id: 1 },
  commissioner: { rle_id: 23, rle_nm: 'Municipal Commissioner', rle_shrt_cd: 'MC', hrchy_id: 2 },
  state: { rle_id: 1000013, rle_nm: 'State Waste Officer', rle_shrt_cd: 'SWO', hrchy_id: 4 },
  engineer: { rle_id: 15, rle_nm: 'Ward Amenities Secretary', rle_shrt_cd: 'WAS', hrchy_id: 1 },
  plant: { rle_id: 1000012, rle_nm: 'Plant Operator', rle_shrt_cd: 'PO', hrchy_id: 2 },
};

/** Creates the user record of a position. `svm`: the secretariat of a secretary or engineer. */
function position(usr_id: number, fst_nm: string, role: RoleName, svm?: SvmItem): UserRecord {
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
    clnts: role === 'state' ? [] : [{ ulb_id: TOWN.ulb_id }],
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
  const token = `mock.${Buffer.from(JSON.stringify(payload)).toString('base64url')}.${name}`;
  for (const record of positions) {
    record.PstnsList = PstnsList;
    record.user.lctn!.usr_nm = name;
  }
  return { name, phone, password: PASSWORD, token, positions, record: positions[0] };
}

function createNewcomer(name = 'newcomer'): Account {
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
  createNewcomer(),
  account('engineer', '9000000017', [position(17, 'Suresh Varma', 'engineer', SECRETARIATS[0])]),
];

/** Finds an account by name. Creates one for any name like `newcomer-7`: tests need first logins. */
export function findAccountByName(name: string): Account | undefined {
  const known = ACCOUNTS.find((account) => account.name === name);
  if (known || !name.startsWith('newcomer')) return known;
  const created = createNewcomer(name);
  ACCOUNTS.push(created);
  return created;
}

export function findAccountByToken(token: string | undefined): Account | undefined {
  return findAccountByName(token?.split('.')[2] ?? '');
}

/** Whether a position sees a menu entry or card. Default: all do. */
export const hasAnyRole = ({ user }: UserRecord, roles?: RoleName[]) =>
  roles?.some((name) => ROLES[name].rle_id === user.roles!.rle_id) ?? true;
