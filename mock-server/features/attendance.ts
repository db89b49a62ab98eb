import { format } from 'date-fns/format';
import { getDaysInMonth } from 'date-fns/getDaysInMonth';
import type {
  AttendanceCountRow,
  AttendanceGroupRow,
  EmployeeAttendanceSummary,
  MonthAttendanceDay,
  SecretaryCounts,
  SvmEmployeeRow,
  SecretaryAttendanceRow,
  SvmStaffRow,
  StaffAttendance,
  StaffCountRow,
} from '@app/pages/people/attendance/attendance.records';
import type {
  DesignationAttendanceRow,
  SecretaryAttendanceCounts,
} from '@app/pages/start/dashboard/work-dashboard.records';
import { ALL_SECRETARIATS, SANITATION_DEPARTMENT, TOWN } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import { day, toDay } from '../days.ts';
import type { Card, FiguresCall, MenuEntry } from '../feature.ts';

type EmployeeKind = 'worker' | 'secretary' | 'volunteer';

const JOBS: Record<EmployeeKind, string[]> = {
  worker: ['Sanitary Worker', 'Sanitary Worker', 'Sanitary Worker', 'డ్రైవర్'],
  secretary: ['Ward Sanitation Secretary', 'వార్డు పరిపాలనా కార్యదర్శి'],
  volunteer: ['Ward Volunteer'],
};
const EMPLOYEE_KINDS = Object.keys(JOBS) as EmployeeKind[];

const DISTRICTS = [
  { LGD_DIST_CODE: 7, DISTRICT_NAME: 'Ostrav East' },
  { LGD_DIST_CODE: 8, DISTRICT_NAME: 'దక్షిణ ఓస్ట్రవ్' },
];

const FIRST_NAMES = [
  'Padma',
  'రమేష్',
  'Yusuf',
  'కమల',
  'Anil',
  'Mary',
  'శ్రీను',
  'Farida',
  'Venkat',
  'లక్ష్మి',
  'Sita',
];
const LAST_NAMES = ['Rao', 'Begum', 'కుమార్', 'Naidu', 'Joseph', 'దేవి', 'Khan'];

const employees = ALL_SECRETARIATS.flatMap((svm, place) =>
  EMPLOYEE_KINDS.flatMap((kind, k) =>
    Array.from({ length: [14, 8, 30][k] + place * 2 }, (_, i) => ({
      id: 10_000 * (k + 1) + 100 * place + i,
      name: `${FIRST_NAMES[(i * 5 + place) % FIRST_NAMES.length]} ${LAST_NAMES[(i + place * 2 + k) % LAST_NAMES.length]}`,
      kind,
      job: JOBS[kind][i % JOBS[kind].length],
      svm: { svm_qdrn_cd: `2100${svm.svm_id}`, ...svm, ...DISTRICTS[svm.ulb_id - TOWN.ulb_id < 2 ? 0 : 1] },
    })),
  ),
);
type Employee = (typeof employees)[number];

/** The employees of a town or secretariat. */
const findStaff = (kind: EmployeeKind, ulb?: unknown, svm?: unknown) =>
  employees.filter(
    (it) =>
      it.kind === kind &&
      (!Number(ulb) || it.svm.ulb_id === Number(ulb)) &&
      (!Number(svm) || it.svm.svm_id === Number(svm)),
  );

/** Days off ("week offs") that users have granted (true) or cancelled (false), by employee and day. */
const weekOffs = new Map<string, boolean>();

/** Returns whether an employee was present, absent or had the day off. */
function attendanceOn({ id, kind }: Employee, day: string): 'in' | 'out' | 'off' {
  const isFirst = id % 100 === 0; // The first employee of each secretariat is present every day.
  const isOff = !isFirst && kind === 'worker' && id % 7 === new Date(`${day}T00:00`).getDay();
  if (weekOffs.get(`${id} ${day}`) ?? isOff) return 'off';
  const came = isFirst || (!isOff && (id * 7 + Number(day.replaceAll('-', ''))) % 9 > 0);
  return came && day <= toDay(new Date()) ? 'in' : 'out';
}

const arrivalMinute = ({ id }: Employee) => String((id * 7) % 60).padStart(2, '0');

function countAttendance(staff: Employee[], day: string) {
  const count = (state: string) => staff.filter((it) => attendanceOn(it, day) === state).length;
  const percent = (part: number) => Number(((part / staff.length) * 100).toFixed(1)) || 0;
  const [present, absent, off] = ['in', 'out', 'off'].map(count);
  return { all: staff.length, present, absent, off, percent };
}

function countWorkers(staff: Employee[], day: string): AttendanceCountRow {
  const { all, present, absent, off, percent } = countAttendance(staff, day);
  const counts = { tot_emp: all, prsnt_ct: present, ab_ct: absent, wkf_ct: off };
  return { ...counts, prsnt_p: percent(present), ab_p: percent(absent), wkf_p: percent(off) };
}

function countSecretaries(staff: Employee[], day: string) {
  const { all, present, absent } = countAttendance(staff, day);
  return { scrtry_ttl: all, scrtry_prsnt: present, scrtry_absnt: absent };
}

const groupByArea = (staff: Employee[], town: unknown) => [
  ...Map.groupBy(staff, ({ svm }) => (Number(town) ? svm.svm_id : svm.ulb_id)).values(),
];

const workersByArea = ({ params: { day }, body: { ulb_id, svm_id } }: Call) =>
  groupByArea(findStaff('worker', ulb_id, svm_id), ulb_id).map((staff): AttendanceGroupRow => {
    const { svm } = staff[0];
    const { tot_emp, prsnt_ct, prsnt_p } = countWorkers(staff, day);
    return { ...svm, emp_grp_nm: svm.svm_nm, tot_emp, prsnt_ct, prsnt_per: prsnt_p };
  });

const workers = ({ params: { day, code } }: Call) =>
  findStaff('worker')
    .filter(({ svm }) => svm.svm_qdrn_cd === code)
    .map((person): SvmEmployeeRow => {
      const { id, name, job } = person;
      const state = attendanceOn(person, day);
      return {
        emp_id: id,
        EMPLOYEE_NAME: name,
        DESIGNATION: job,
        mble_nu: id % 5 ? `90000${id}` : null,
        prsnt_in: state === 'in' ? 'Attended' : 'Not Attended',
        prsnt_tm: state === 'in' ? `05:${arrivalMinute(person)}` : null,
        emp_wkf_id: state === 'off' ? id * 10 : null,
        img_url_tx: state === 'in' && id % 4 ? '/uploads/person.svg' : null,
      };
    });

const setWeekOff =
  (isOff: boolean) =>
  ({ body }: Call<SvmEmployeeRow & { date: string }>) =>
    void weekOffs.set(`${body.emp_id} ${body.date}`, isOff);

const daysOfMonth = () =>
  Array.from({ length: getDaysInMonth(new Date()) }, (_, i) => new Date(new Date().setDate(i + 1)));

const findEmployee = ({ params }: Call) => employees.find(({ id }) => String(id) === params['id'])!;

function listAttendanceThisMonth(call: Call): MonthAttendanceDay[] {
  const person = findEmployee(call);
  return daysOfMonth().map((day) => ({
    day_dt: day.getDate(),
    dt_nm: format(day, 'dd-MM-yyyy'),
    cvrd_sts_in: Number(attendanceOn(person, toDay(day)) === 'in'),
  }));
}

function employee(call: Call): EmployeeAttendanceSummary {
  const person = findEmployee(call);
  const days = Object.groupBy(daysOfMonth().map(toDay), (day) => attendanceOn(person, day));
  return { atndnce: days.in, leaves: days.off, today: { chk_in_img_url_tx: '/uploads/person.svg' } };
}

/** Returns the attendance by secretariat; for state officers, by district or town. */
function countAttendanceByArea({ me }: Pick<Call, 'me'>, day: string, district?: number): StaffAttendance {
  const { ulb_id, svm_id } = me.user.lctn ?? {};
  const staff = [...findStaff('secretary', ulb_id, svm_id), ...findStaff('volunteer', ulb_id, svm_id)].filter(
    ({ svm }) => !district || svm.LGD_DIST_CODE === district,
  );
  const sums = (staff: Employee[]) => {
    const ofKind = (kind: EmployeeKind) => staff.filter((it) => it.kind === kind);
    const [secretaries, volunteers] = [
      countAttendance(ofKind('secretary'), day),
      countAttendance(ofKind('volunteer'), day),
    ];
    return {
      TOT_SEC_EMP_CNT: secretaries.all,
      TOT_SEC_EMP_IN: secretaries.present,
      TOT_SEC_VV_CNT: volunteers.all,
      TOT_VOL_IN: volunteers.present,
    };
  };
  const placeOf = ({ svm }: Employee): Partial<StaffCountRow> => {
    if (ulb_id) return { SECRETARIAT_NAME: svm.svm_nm };
    const { LGD_DIST_CODE, DISTRICT_NAME } = svm;
    return district ? { LGD_DIST_CODE, MANDAL_NAME: svm.ulb_nm } : { LGD_DIST_CODE, DISTRICT_NAME };
  };
  const places = Map.groupBy(staff, (person) => JSON.stringify(placeOf(person)));
  const result = [...places].map(([place, staff]) => ({ ...JSON.parse(place), ...sums(staff) }));
  return { result, counts: sums(staff) };
}

const secretariesByArea = ({ body: { ulb_id, svm_id, Dt } }: Call) =>
  groupByArea(findStaff('secretary', ulb_id, svm_id), ulb_id).map((staff): SecretaryAttendanceRow => {
    const { present, percent } = countAttendance(staff, Dt);
    return { ...staff[0].svm, ...countSecretaries(staff, Dt), sct_prsnt_prcnt: percent(present) };
  });

const listSecretaries = ({ body: { svm_id: code, Dt } }: Call) => ({
  emp_dta: findStaff('secretary')
    .filter(({ svm }) => svm.svm_qdrn_cd === code)
    .map((person): SvmStaffRow => {
      const came = attendanceOn(person, Dt) === 'in';
      return {
        EMP_ID: `E${person.id}`,
        EMP_NAME: person.name,
        IN_TIME: came ? `09:${arrivalMinute(person)}` : null,
        OUT_TIME: came && person.id % 6 ? `17:${arrivalMinute(person)}` : null,
      };
    }),
});

const createWorkerFigures = ({ params, me }: FiguresCall) => {
  const staff = findStaff('worker', me.user.lctn?.ulb_id, params['svm_id']);
  return [...Map.groupBy(staff, ({ job }) => job)].map(([dsgn_nm, staff]): DesignationAttendanceRow => ({
    dsgn_nm,
    ...countWorkers(staff, day()),
  }));
};

const createSecretaryFigures = ({ params, me }: FiguresCall): SecretaryAttendanceCounts[] => {
  const sums = (kind: EmployeeKind) =>
    countSecretaries(findStaff(kind, me.user.lctn?.ulb_id, params['svm_id']), day());
  const { scrtry_ttl: vlntr_ttl, scrtry_prsnt: vlntr_prsnt, scrtry_absnt: vlntr_absnt } = sums('volunteer');
  return [{ ...sums('secretary'), vlntr_ttl, vlntr_prsnt, vlntr_absnt }];
};

export const menu: MenuEntry[] = [
  {
    name: 'Selfie',
    address: '/app/tabs/attendance/employeattendance',
    icon: 'camera',
    visibleTo: ['secretary', 'engineer', 'commissioner', 'plant'],
  },
];

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Staff',
    name: 'Secretariat Attendance',
    visibleTo: ['commissioner'],
    address: 'app/tabs/attendance/svmattendance',
    key: 'svm_attendanec',
    createFigures: (call) => countAttendanceByArea(call, day()),
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Staff',
    name: 'Attendance',
    visibleTo: ['commissioner'],
    address: 'app/tabs/attendance',
    key: 'ph_attendance',
    createFigures: createWorkerFigures,
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Secretaries',
    name: 'Attendance of Secretariats',
    visibleTo: ['state'],
    address: 'app/tabs/attendance/svmattendanceDtls',
    key: 'svm_attdnc',
    createFigures: createSecretaryFigures,
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Workers',
    name: 'Attendance',
    visibleTo: ['secretary'],
    address: 'app/tabs/attendance',
    key: 'ph_attendance',
    createFigures: createWorkerFigures,
  },
];

export default (api: Api) =>
  api
    .post('kruv/attendnace/counts', ({ body: { curdate, ulb_id, svm_id } }) => [
      countWorkers(findStaff('worker', ulb_id, svm_id), curdate),
    ])
    .post('kruv/attendnace/svmWise/:day', workersByArea)
    .get('kruv/attendnace/svmEmployeesList/:day/:code', workers)
    .get('kruv/attendnace/phWorkerMonthAttendance/:id', listAttendanceThisMonth)
    .get('admin/app/employee/daily-attendance/:id', employee)
    .change('kruv/attendnace/granrweekoff', setWeekOff(true))
    .change('kruv/attendnace/ungranrweekoff', setWeekOff(false))
    .post('admin/app/svmattendance/counts', (call) =>
      countAttendanceByArea(call, call.body.date, call.body.districtId),
    )
    .post('wf/svmattdnc', ({ body: { ulb_id, svm_id, Dt } }): SecretaryCounts[] => [
      countSecretaries(findStaff('secretary', ulb_id, svm_id), Dt),
    ])
    .post('wf/svmgrpattdnc', secretariesByArea)
    .post('wf/svmEmplys', listSecretaries);
