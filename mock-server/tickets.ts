import type { UserRecord } from '@app/providers/api-service/session.records';
import type { GrievanceOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import type {
  EscalationUsers,
  NewTicket,
  TicketCategory,
  TicketHistoryGroup,
  TicketHistoryItem,
  TicketSource,
  TicketSubCategory,
} from '@app/town/tickets/tickets.records';
import type { ConstructionDetails, TicketDetails } from '@app/pages/grievances/tickets/grievances.records';
import {
  ACCOUNTS,
  ALL_SECRETARIATS,
  ENGINEERING_DEPARTMENT,
  PLANNING_DEPARTMENT,
  SANITATION_DEPARTMENT,
  TOWN,
  sampleSecretariat,
} from './accounts.ts';
import type { Call } from './api.ts';
import type { FiguresCall } from './feature.ts';

export interface StoredTicket extends TicketDetails {
  tckt_ctgry_id: number;
  tckt_sb_ctgry_id: number;
  /** 1: a citizen's grievance, 0: an internal ticket */
  public_in: number;
  /** 1: the ticket was raised for a citizen */
  ctzn_in: number;
  dprt_id: number;
  svm_id: number;
  svm_qdrn_cd?: string;
  ulb_id: number;
  ulb_nm: string;
  wrd_id: number;
  addrs_tx?: string;
  lvl1_usr_id?: number;
  lvl2_usr_id?: number;
  lvl3_usr_id?: number;
  /** when the ticket was raised, in milliseconds since 1970 */
  raisedAt: number;
  closedAt?: number;
  /** newest first */
  history: TicketHistoryGroup[];
  /** what was found on a building site */
  construction?: ConstructionDetails;
}

/** An employee who handles tickets. */
export interface Staff {
  usr_id: number;
  name: string;
  position?: string;
  pstn_id?: number;
  phone?: string;
}

export const SOURCES: TicketSource[] = [
  { tckt_srce_id: 1000004, tckt_srce_nm: 'Field App' },
  { tckt_srce_id: 13, tckt_srce_nm: 'HALVIK Portal' },
  { tckt_srce_id: 15, tckt_srce_nm: 'Escalation' },
  { tckt_srce_id: 16, tckt_srce_nm: 'Health Worker' },
  { tckt_srce_id: 17, tckt_srce_nm: 'Citizen App' },
];

export type Category = TicketCategory & {
  public_in: number;
  dprt_id: number;
  tckt_sb_ctgry: TicketSubCategory[];
};

const category = (
  public_in: number,
  tckt_ctgry_id: number,
  dprt_id: number,
  tckt_ctgry_nm: string,
  ...names: string[]
): Category => ({
  public_in,
  tckt_ctgry_id,
  dprt_id,
  tckt_ctgry_nm,
  tckt_sb_ctgry: names.map((tckt_sb_ctgry_nm, i) => ({
    tckt_sb_ctgry_id: names.length > 1 ? tckt_ctgry_id * 10 + i + 1 : tckt_ctgry_id,
    tckt_sb_ctgry_nm,
    tckt_ctgry_id,
    hndlr_in: tckt_sb_ctgry_nm === 'Construction Deviation' ? 1 : 0,
  })),
});

export const CATEGORIES: Category[] = [
  category(
    1,
    101,
    SANITATION_DEPARTMENT,
    'Solid Waste',
    'Garbage Not Collected',
    'Bin Overflowing',
    'Dead Animal',
  ),
  category(1, 102, SANITATION_DEPARTMENT, 'Drains', 'Drain Blocked', 'Manhole Cover Missing'),
  category(1, 103, ENGINEERING_DEPARTMENT, 'Street Lights', 'Light Not Burning', 'Pole Leaning'),
  category(1, 104, ENGINEERING_DEPARTMENT, 'నీటి సరఫరా', 'నీరు రావడం లేదు', 'Pipe Leaking', 'Dirty Water'),
  category(1, 105, ENGINEERING_DEPARTMENT, 'Roads and Footpaths', 'Pothole', 'Footpath Broken'),
  category(1, 106, PLANNING_DEPARTMENT, 'Town Planning', 'Construction Deviation', 'Encroachment'),
  category(1, 107, SANITATION_DEPARTMENT, 'Public Health', 'Mosquitoes', 'Stray Dogs'),
  category(0, 1201, SANITATION_DEPARTMENT, 'Street Sweeping', 'Street Not Swept', 'Worker Absent'),
  category(0, 1202, SANITATION_DEPARTMENT, 'Public Toilets', 'Toilet Not Cleaned', 'No Water in Toilet'),
  category(0, 1203, PLANNING_DEPARTMENT, 'Building Sites', 'Construction Deviation', 'Debris on Road'),
  category(0, 1204, SANITATION_DEPARTMENT, 'Canteens', 'Meals Late', 'Canteen Closed'),
  category(0, 1205, ENGINEERING_DEPARTMENT, 'Lighting', 'Switch Box Open', 'Lights On by Day'),
  category(0, 1287, SANITATION_DEPARTMENT, 'Vehicle Escalation', 'Vehicle Escalation'),
  category(0, 1288, SANITATION_DEPARTMENT, 'Attendance Escalation', 'Attendance Escalation'),
];

/** Texts for sample tickets. `@` stands for a street. */
const SAMPLE_COMPLAINTS: [id: number, text: string, priority: string, photo?: string][] = [
  [1011, 'No cart has come to @ for four days. Bags are piling up at the corner.', 'High', 'garbage'],
  [
    1031,
    'Three lights in a row are dark on @. Women are afraid to walk home from the bus stop.',
    'High',
    'light',
  ],
  [1021, '@: మురుగు కాలువ పొంగి ఇళ్ల ముందుకు నీరు వస్తోంది.', 'High', 'drain'],
  [1042, 'Drinking water has been running away at the joint near the temple tank, @.', 'Medium', 'water'],
  [1051, 'Deep hole in the middle of @, two riders fell this week.', 'High', 'road'],
  [1012, 'The bin at the vegetable market on @ is full by noon.', 'Medium', 'garbage'],
  [1071, 'Stagnant water behind the school on @, mosquitoes in every classroom.', 'Medium'],
  [1041, '@ లో రెండు రోజులుగా నీరు రావడం లేదు.', 'High'],
  [1061, 'A fourth floor is being built on @ where the plan allows two.', 'Medium', 'building'],
  [1072, 'A pack of dogs chases children on @ in the mornings.', 'Medium'],
  [1022, 'Open manhole in front of house 14-2, @.', 'High', 'drain'],
  [1013, 'A dead dog has been lying beside @ since yesterday.', 'High'],
  [1052, 'Paving stones are broken outside the clinic on @.', 'Low', 'road'],
  [1062, 'A tea stall blocks the whole footpath on @.', 'Low'],
  [1043, 'Tap water on @ is brown and smells.', 'High', 'water'],
  [1032, 'The pole opposite the ration shop on @ leans over the road.', 'Medium', 'light'],
  [12011, '@ was not swept on three days this week.', 'Medium', 'garbage'],
  [12021, 'The toilet block on @ was locked at 8 in the morning.', 'Medium'],
  [12032, 'Sand and bricks take half of @.', 'Low', 'building'],
  [12041, 'Breakfast came an hour late to the canteen on @.', 'Medium'],
  [12051, 'The switch box on @ stands open, bare wires within reach of children.', 'High', 'light'],
  [12042, 'The canteen on @ stayed closed on Sunday.', 'Medium'],
  [1287, 'Tipper TP-14 stopped on @ with a full load.', 'High'],
];

const STREETS = ['Tank Bund Road', 'Weavers Street', 'గాంధీ వీధి', 'Old Mill Lane', 'Station Approach'];
const CITIZENS = ['Padma R.', 'సురేష్ బాబు', 'Imran S.', 'Anita Joseph', 'Venkat L.', 'Farida B.', 'కమల'];
/** Ages of the sample tickets in days. The dashboard ignores tickets after 30 days. */
const SAMPLE_AGES = [0.1, 0.6, 1, 2, 3, 5, 8, 12, 19, 27, 29];
const STATUS_IDS: Record<string, number> = {
  Assigned: 1,
  'In-Progress': 2,
  Closed: 3,
  'Re-opened': 4,
  Escalated: 5,
};
const DAY_MS = 86_400_000;

/** The employees that tickets are escalated to, at levels 1 to 3. */
export const ESCALATION_LEVELS: Staff[] = [
  { usr_id: 21, name: 'Farid Khan', position: 'Sanitary Inspector', pstn_id: 8121, phone: '9000000021' },
  { usr_id: 13, name: 'Meera Nair', position: 'Municipal Commissioner', pstn_id: 8113, phone: '9000000013' },
  { usr_id: 22, name: 'Thomas Raj', position: 'Regional Director', pstn_id: 8122, phone: '9000000022' },
];

export const ESCALATION_USERS: EscalationUsers = {
  lvl1_usr_id: ESCALATION_LEVELS[0].usr_id,
  lvl1_usr: ESCALATION_LEVELS[0].name,
  lvl2_usr_id: ESCALATION_LEVELS[1].usr_id,
  lvl2_usr: ESCALATION_LEVELS[1].name,
  lvl3_usr_id: ESCALATION_LEVELS[2].usr_id,
  lvl3_usr: ESCALATION_LEVELS[2].name,
};

export function toStaff({ user }: UserRecord): Staff {
  const { usr_id, fst_nm = '', pstn_id, roles } = user;
  const phone = ACCOUNTS.find(({ record }) => record.user.usr_id === usr_id)?.phone;
  return { usr_id, name: fst_nm, pstn_id, position: roles?.rle_nm, phone };
}

const MOMENT_FORMAT = new Intl.DateTimeFormat('en-IN', {
  day: '2-digit',
  month: 'short',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  hour12: true,
});

/** Formats a time as the server does: `24 Dec 2026, 08:14 am`. */
export const formatMoment = (time = Date.now()) => MOMENT_FORMAT.format(time);

/** Citizens' grievances and internal tickets, newest first. */
export const tickets: StoredTicket[] = [];

/** Tickets for paid services, newest first. */
export const serviceTickets: StoredTicket[] = [];

type TicketPredicate = (ticket: StoredTicket) => boolean;

/** Filters for the cards above a list of tickets, by the card's code (`griddata` in requests). */
const CARD_FILTERS: Record<number, TicketPredicate> = {
  1: ({ clse_in }) => !clse_in,
  4: () => true,
  8: ({ tckt_sts_nm }) => tckt_sts_nm === 'Re-opened',
  10: ({ clse_in }) => clse_in === 1,
  11: ({ tckt_sts_nm }) => tckt_sts_nm === 'Escalated',
};

/** Whether `value` is one of the `wanted` ids. Without an id, or with 0, every value matches. */
const matches = (wanted: unknown, value: unknown) => {
  const ids = [wanted ?? ''].flat().filter((id) => id !== '' && Number(id) !== 0);
  return !ids.length || ids.some((id) => Number(id) === Number(value));
};

/** Returns the user's tickets that match the query. */
export function filterTickets(query: Call['body'], { user }: UserRecord): StoredTicket[] {
  const from = query.dtFrom || query.date1 || query.frmDate;
  const to = query.dtTo || query.date2 || query.toDate;
  const all = Number(query.tckt_type_id) === 3 ? serviceTickets : tickets;
  return all.filter(
    (it) =>
      matches(user.lctn?.ulb_id, it.ulb_id) &&
      matches(user.lctn?.svm_id, it.svm_id) &&
      (query.public_in === undefined || it.public_in === Number(query.public_in)) &&
      (!query.ctzn_in === !query.intrnl_in || it.ctzn_in === Number(query.ctzn_in)) &&
      matches(query.tckt_ctgry_id, it.tckt_ctgry_id) &&
      matches(query.tckt_sb_ctgry_id, it.tckt_sb_ctgry_id) &&
      matches(query.tckt_srce_id, it.tckt_srce_id) &&
      matches(query.ulb_id, it.ulb_id) &&
      matches(query.svm_id, it.svm_id) &&
      matches(query.dept_id ?? query.dprt_id, it.dprt_id) &&
      (!from || it.raisedAt >= new Date(`${from}T00:00`).getTime()) &&
      (!to || it.raisedAt <= new Date(`${to}T23:59:59`).getTime()) &&
      (CARD_FILTERS[query.griddata] ?? CARD_FILTERS[4])(it),
  );
}

export function countByState(tickets: StoredTicket[]) {
  const count = (isCounted: TicketPredicate) => tickets.filter(isCounted).length;
  return {
    all: tickets.length,
    open: count(CARD_FILTERS[1]),
    closed: count(CARD_FILTERS[10]),
    reopened: count(CARD_FILTERS[8]),
    escalated: count(CARD_FILTERS[11]),
    escalatedTo: ESCALATION_LEVELS.map(({ pstn_id }) =>
      count((it) => CARD_FILTERS[11](it) && it.crnt_escln_pstn_id === pstn_id),
    ),
    late: count(({ sla_brcd_in }) => sla_brcd_in === 1),
    openLate: count((it) => CARD_FILTERS[1](it) && it.sla_brcd_in === 1),
  };
}

/** Returns a dashboard card's figures for one category of internal tickets. */
export function createGrievanceFigures({
  body: { tckt_ctgry_id },
  me,
}: FiguresCall): GrievanceOptionCounts[] {
  const { all, open, closed, escalatedTo } = countByState(filterTickets({ public_in: 0, tckt_ctgry_id }, me));
  const [lvl1_escld_ct, lvl2_escld_ct, lvl3_escld_ct] = escalatedTo;
  return [{ total: all, inprogress: open, closed, lvl1_escld_ct, lvl2_escld_ct, lvl3_escld_ct }];
}

export function findTicket(id: number | string): StoredTicket | undefined {
  return [...tickets, ...serviceTickets].find(({ tckt_id }) => tckt_id === Number(id));
}

/** Adds an action to the top of a ticket's history. */
export function addToHistory(
  ticket: StoredTicket,
  by: Staff,
  items: TicketHistoryItem[],
  { changedAt = Date.now(), lat, lng }: { changedAt?: number; lat?: number | null; lng?: number | null } = {},
) {
  ticket.history.unshift({
    atchmnts: items,
    lat,
    lng,
    fst_nm: by.name,
    pstn_nm: by.position,
    assgn_user: by.name,
    mble_ph: by.phone,
    chng_dt: formatMoment(changedAt),
  });
}

export function setStatus(ticket: StoredTicket, status: string, by: Staff, changedAt = Date.now()) {
  const closed = status === 'Closed';
  addToHistory(ticket, by, [{ ky_nm: 'Status', prvsname: ticket.tckt_sts_nm, crntname: status }], {
    changedAt,
  });
  Object.assign(ticket, {
    tckt_sts_nm: status,
    tckt_stts_id: STATUS_IDS[status],
    clse_in: closed ? 1 : 0,
    closedAt: closed ? changedAt : ticket.closedAt,
    clse_dt: closed ? formatMoment(changedAt) : undefined,
    support_fst_nm: closed ? by.name : undefined,
  });
}

export function escalate(ticket: StoredTicket, level: number, by: Staff, escalatedAt = Date.now()) {
  const to = ESCALATION_LEVELS[level - 1];
  setStatus(ticket, 'Escalated', by, escalatedAt);
  Object.assign(ticket, {
    escld_in: 1,
    [`lvl${level}_usr_id`]: to.usr_id,
    [`lvl${level}_usr`]: to.name,
    crnt_escln_pstn_id: to.pstn_id,
    prsnt_escln_user: to.name,
    current_esclation_role: to.position,
  });
}

export function addTicket(posted: NewTicket, by: Staff, raisedAt = Date.now()): StoredTicket {
  const category =
    CATEGORIES.find((it) => it.tckt_ctgry_id === Number(posted.tckt_ctgry_id)) ?? CATEGORIES[0];
  const sub = category.tckt_sb_ctgry.find((it) => it.tckt_sb_ctgry_id === Number(posted.tckt_sb_ctgry_id));
  const svm = ALL_SECRETARIATS.find(({ svm_id }) => svm_id === Number(posted.svm_id)) ?? ALL_SECRETARIATS[0];
  const source = Number(posted.tkt_srce_id);
  const photos = (posted.attachments ?? []).map(({ url, fl_type }) => ({ atcht_url_tx: url, fl_type }));
  const ticket: StoredTicket = {
    tckt_id: 240001 + tickets.length,
    tckt_ctgry_id: category.tckt_ctgry_id,
    tckt_ctgry_nm: category.tckt_ctgry_nm,
    tckt_sb_ctgry_id: sub?.tckt_sb_ctgry_id ?? category.tckt_ctgry_id,
    tckt_sb_ctgry_nm: sub?.tckt_sb_ctgry_nm ?? category.tckt_ctgry_nm,
    public_in: category.public_in,
    ctzn_in: Number(posted.ctzn_in ?? category.public_in),
    dprt_id: category.dprt_id,
    hndlr_in: sub?.hndlr_in,
    prty_nm: 'Medium',
    lng_dscn_tx: posted.lng_dscn_tx,
    tckt_dt: formatMoment(raisedAt),
    raisedAt,
    atcht_url_tx: photos[0]?.atcht_url_tx,
    lat: posted.lat,
    lng: posted.lng,
    tckt_srce_id: source,
    tckt_srce_nm: SOURCES.find(({ tckt_srce_id }) => tckt_srce_id === source)?.tckt_srce_nm,
    ctzn_id: Number(posted.ctzn_id) || undefined,
    ctzn_nm: posted.ctzn_nm,
    ctzn_ph: posted.ctzn_ph,
    addrs_tx: posted.addr_tx,
    ...TOWN,
    ...svm,
    wrd_id: svm.svm_id - 490,
    support_user_id: posted.sprt_usr_id,
    support_user_nm:
      posted.sprt_usr_nm ?? ESCALATION_LEVELS.find((it) => it.usr_id === posted.sprt_usr_id)?.name,
    dt: formatMoment(raisedAt),
    clse_in: 0,
    unviewed_ct: 1,
    sla_dy_ct: 3,
    sla_brcd_dys: 3,
    history: [],
  };
  addToHistory(ticket, by, [{ ky_nm: 'Ticket Created', cmnt_tx: posted.lng_dscn_tx }, ...photos], {
    changedAt: raisedAt,
    ...posted,
  });
  setStatus(ticket, 'Assigned', by, raisedAt);
  if (posted.escln_lvl) escalate(ticket, Number(posted.escln_lvl), by, raisedAt);
  tickets.unshift(ticket);
  return ticket;
}

/** Gives a sample ticket the status and the history that fit its age. */
function simulateWork(ticket: StoredTicket, i: number, secretary: Staff) {
  const days = (Date.now() - ticket.raisedAt) / DAY_MS;
  const late = days > ticket.sla_dy_ct!;
  const after = (share: number) => ticket.raisedAt + days * share * DAY_MS;
  if (days > 0.5) setStatus(ticket, 'In-Progress', secretary, after(0.2));
  if (late && i % 3 === 1) {
    escalate(ticket, 1, secretary, after(0.5));
    if (days > 10) escalate(ticket, 2, ESCALATION_LEVELS[0], after(0.7));
  } else if (days > 1.5 && i % 3 === 2) {
    const words = { ky_nm: 'Comment', cmnt_tx: 'Done this morning, photo attached.' };
    const photo = { atcht_url_tx: '/uploads/road.svg', fl_type: 'image/svg+xml' };
    const note = { ky_nm: 'Recording', atcht_url_tx: '/uploads/note.wav', fl_type: 'audio/wav' };
    addToHistory(ticket, secretary, i % 2 ? [words, photo] : [words, photo, note], {
      changedAt: after(0.6),
      lat: 16.51,
      lng: 80.63,
    });
    setStatus(ticket, 'Closed', secretary, after(0.6));
    if (i % 4 === 0) setStatus(ticket, 'Re-opened', secretary, after(0.8));
  }
  const took = ticket.clse_in ? days * 0.6 : days;
  const breached = took > ticket.sla_dy_ct!;
  ticket.unviewed_ct = i % 4 ? 0 : 1;
  ticket.sla_brcd_in = breached ? 1 : 0;
  ticket.sla_brcd_dys = Math.max(0, Math.ceil(ticket.sla_dy_ct! - took));
  if (breached) ticket.sla_brcd_dt = formatMoment(ticket.raisedAt + ticket.sla_dy_ct! * DAY_MS);
}

const OTHER_TOWNS = ALL_SECRETARIATS.filter(({ ulb_id }) => ulb_id !== TOWN.ulb_id);
const sampleTickets = Array.from({ length: 72 }, (_, i) => ({
  i,
  age: SAMPLE_AGES[(i * 7) % SAMPLE_AGES.length] + i / 100,
  svm_id: sampleSecretariat(i).svm_id,
})).sort((a, b) => b.age - a.age);
const others = sampleTickets
  .filter((_, n) => n % 6 === 0)
  .map((sample, n) => ({ ...sample, svm_id: OTHER_TOWNS[n % 3].svm_id }));
for (const { i, age, svm_id } of [...sampleTickets, ...others]) {
  const [tckt_sb_ctgry_id, text, priority, photo] = SAMPLE_COMPLAINTS[i % SAMPLE_COMPLAINTS.length];
  const { tckt_ctgry_id, public_in } = CATEGORIES.find((category) =>
    category.tckt_sb_ctgry.some((sub) => sub.tckt_sb_ctgry_id === tckt_sb_ctgry_id),
  )!;
  const record = ACCOUNTS.flatMap(({ positions }) => positions).find(
    ({ user }) => user.lctn?.svm_id === svm_id,
  );
  const secretary = record ? toStaff(record) : ESCALATION_LEVELS[0];
  const citizen = i % CITIZENS.length;
  const ticket = addTicket(
    {
      attachments: photo ? [{ url: `/uploads/${photo}.svg`, fl_type: 'image/svg+xml', fl_name: '' }] : [],
      tckt_ctgry_id,
      tckt_sb_ctgry_id,
      tkt_srce_id: !public_in ? 15 : [1000004, 17, 1000004, 13, 16][i % 5],
      ctzn_in: public_in || i % 3 === 0 ? 1 : 0,
      ctzn_id: 3001 + citizen,
      ctzn_nm: CITIZENS[citizen],
      ctzn_ph: `90000001${10 + citizen}`,
      addr_tx: `${(i % 9) + 1}-${(i % 40) + 1}, ${STREETS[i % STREETS.length]}`,
      lng_dscn_tx: text.replace('@', STREETS[i % STREETS.length]),
      sprt_usr_id: secretary.usr_id,
      sprt_usr_nm: secretary.name,
      pstn_id: secretary.pstn_id,
      svm_id,
      lat: i % 6 ? 16.5 + (i % 13) / 1000 : undefined,
      lng: i % 6 ? 80.62 + (i % 17) / 1000 : undefined,
    },
    secretary,
    Date.now() - age * DAY_MS,
  );
  ticket.prty_nm = priority;
  ticket.pstn_id = secretary.pstn_id;
  if (ticket.tckt_srce_id === 16) {
    Object.assign(ticket, { ANM_name: 'Saroja K., Mary P.', ANM_mobile: '9000000031, 9000000032' });
    Object.assign(ticket, { anm_sts: 0, qelm_sts: 0 });
  }
  simulateWork(ticket, i, secretary);
}
tickets.sort((a, b) => b.raisedAt - a.raisedAt);
