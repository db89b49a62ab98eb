import { format } from 'date-fns/format';
import type { AbcOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import type { DogAreaRow, DogListRow, DogStageRow } from '@app/pages/welfare/dogs/dogs.records';
import { ALL_SECRETARIATS, SANITATION_DEPARTMENT, SECRETARIATS, TOWNS } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { dayWithMonthName } from '../days.ts';
import type { Card, MenuEntry } from '../feature.ts';

const photo = '/uploads/dog.svg';
const STAGES = ['Captured', 'Sterilized & Vaccinated', 'Released'];
const GENDERS = ['Male', 'Female'].map((gndr_nm, i) => ({ gndr_id: i + 1, gndr_nm }));

interface Dog {
  id: number;
  svm_id: number;
  gender: string;
  tag: string;
  kennelDays: number;
  stages: DogStageRow[];
}

const stageLocations: Partial<DogStageRow>[] = [
  { cptrd_lat: 16.506, cptrd_lng: 80.628 },
  { strlzd_vcntd_lat: 16.509, strlzd_vcntd_lng: 80.63 },
  { rlsd_lat: 16.5062, rlsd_lng: 80.6284 },
];
const SECRETARIAT_KEYS = ['cptrd_svm', 'strlzd_vcntd_svm_nm', 'rlsd_svm_nm'] as const;

function stage(id: number, svm_id: number, ago: number, more: Partial<DogStageRow> = {}): DogStageRow {
  const name = SECRETARIATS.find((it) => it.svm_id === svm_id)?.svm_nm;
  return {
    dg_stg_id: id,
    dg_stg_rel_id: 9000 + id,
    stg_nm: STAGES[id - 1],
    dg_sts: 'completed',
    stg_dt: dayWithMonthName(ago),
    imge_url_tx: photo,
    knl_sts: 'pending',
    [SECRETARIAT_KEYS[id - 1]]: name,
    ...more,
  };
}

const COMPLETED_KENNEL_VALUES = { knl_sts: 'completed', knl_img_url_tx: photo };
const dogs: Dog[] = Array.from({ length: 12 }, (_, i) => {
  const { svm_id } = SECRETARIATS[i % SECRETARIATS.length];
  const reached = (i % 3) + 1;
  return {
    id: 701 + i,
    svm_id,
    gender: GENDERS[i % 2].gndr_nm,
    tag: `T-${140 + i}`,
    kennelDays: 2 + i,
    stages: Array.from({ length: reached }, (_, at) =>
      stage(at + 1, svm_id, 12 - at * 3, at + 1 < reached ? COMPLETED_KENNEL_VALUES : {}),
    ),
  };
});

const stageCount = (dog: Dog) => dog.stages.length;
const findDog = (id: unknown) => {
  const dog = dogs.find((it) => it.id === Number(id));
  if (!dog) throw new Refusal('This dog is not known');
  return dog;
};

function toStageRows(dog: Dog): DogStageRow[] {
  const details = { dg_no: dog.tag, dg_cd: `DG-${dog.id}`, gndr_nm: dog.gender, kennel: dog.kennelDays };
  const where = Object.assign({}, ...stageLocations.slice(0, stageCount(dog)));
  return dog.stages.map((row, i) => (i ? row : { ...row, ...details, ...where }));
}

function toListRow(dog: Dog): DogListRow {
  const now = dog.stages.at(-1)!;
  return {
    dg_id: dog.id,
    stg_nm: now.stg_nm!,
    dg_cd: `DG-${dog.id}`,
    dg_no: dog.tag,
    crnt_stg_id: now.dg_stg_id,
    gndr_nm: dog.gender,
    formatted_dg_sts_dt: now.stg_dt!,
    svm_nm: SECRETARIATS.find((it) => it.svm_id === dog.svm_id)?.svm_nm ?? '',
    imge_url_tx: now.imge_url_tx,
  };
}

const STAGE_BY_CARD: Record<string, number> = { pndng: 1, cmpltd: 2, rlsd: 3 };

/** Counts the dogs that were sterilised by a day such as `2026-12-24`, and the others. */
function countSterilizedDogs(counted: Dog[], until = '9'): AbcOptionCounts {
  const done = counted.filter(({ stages }) =>
    stages.some((it) => it.dg_stg_id === 2 && format(it.stg_dt!, 'yyyy-MM-dd') <= until),
  ).length;
  return {
    strlzd_vcnated: counted.length,
    no_strlzd_vcnated: done,
    strilized: counted.length - done,
  };
}

function countByArea({ body }: Call): DogAreaRow[] {
  const areas = body.ulb_id ? SECRETARIATS : TOWNS;
  return areas
    .filter((area) => !body.svm_id || !('svm_id' in area) || area.svm_id === body.svm_id)
    .map((area) => {
      const within = ALL_SECRETARIATS.filter((it) =>
        'svm_id' in area ? it.svm_id === area.svm_id : it.ulb_id === area.ulb_id,
      );
      const counts = countSterilizedDogs(
        dogs.filter((dog) => within.some(({ svm_id }) => svm_id === dog.svm_id)),
        body.frmDate,
      );
      return {
        ...area,
        strlzd_vcnated: Number(counts.no_strlzd_vcnated),
        to_be_sterilized: Number(counts.strilized),
        trgt_cnt: Number(counts.strlzd_vcnated),
      };
    });
}

export const menu: MenuEntry[] = [
  {
    name: 'ABC & ARV Activities',
    address: '/dog-birth-control/abc-dtls',
    group: 'Monitoring',
    visibleTo: ['commissioner', 'state'],
  },
];

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Dogs',
    name: 'ABC & ARV ACTIVITIES',
    visibleTo: ['commissioner'],
    address: '/dog-birth-control',
    key: 'abc',
    createFigures: () => [countSterilizedDogs(dogs)],
  },
];

export default (api: Api) =>
  api
    .get('strtVndor/gender', () => GENDERS)
    .get('anmlbrth/crd-dtls', () => {
      const count = (at: number) => dogs.filter((dog) => stageCount(dog) === at).length;
      const [stg1_nm, stg2_nm, stg3_nm] = STAGES;
      const names = { stg1_nm, stg2_nm, stg3_nm, vndr_nm: 'Godavari Animal Care', mble_ph: '9000000141' };
      return [
        {
          ttl_rec: dogs.length,
          ttl_stg1_ct: count(1),
          ttl_stg2_ct: count(2),
          ttl_stg3_ct: count(3),
          ...names,
        },
      ];
    })
    .post('anmlbrth/getcrdsdta', ({ body }) => {
      const found = dogs.filter((dog) => !body.svm_id || dog.svm_id === body.svm_id);
      const counts = countSterilizedDogs(found, body.frmDate);
      return [{ ...counts, per: Math.round((Number(counts.no_strlzd_vcnated) * 100) / (found.length || 1)) }];
    })
    .post('anmlbrth/getulbwisedata', countByArea)
    .get('anmlbrth/dgdtls/:card', ({ params }) =>
      dogs
        .filter((dog) => !STAGE_BY_CARD[params['card']] || stageCount(dog) === STAGE_BY_CARD[params['card']])
        .map(toListRow),
    )
    .get('anmlbrth/getdgdtls/:id', ({ params }) => toStageRows(findDog(params['id'])))
    .change('anmlbrth/add-anml', ({ body, me }) => {
      const svm_id = me.user.lctn?.svm_id ?? SECRETARIATS[0].svm_id;
      dogs.unshift({
        id: 701 + dogs.length,
        svm_id,
        gender: GENDERS.find((it) => it.gndr_id === body.gender_id)?.gndr_nm ?? '',
        tag: body.serial_no ?? '',
        kennelDays: 1,
        stages: [stage(1, svm_id, 0, { imge_url_tx: body.attachments[0]?.imge_url_tx })],
      });
    })
    .change('anmlbrth/updtdgsts', ({ body }) => {
      const dog = findDog(body.dg_id);
      if (stageCount(dog) !== body.dg_stg_id - 1) throw new Refusal('This stage was stored already');
      const { dg_stg_id, imge_url_tx, trtmnt_sts } = body;
      const done = { sterilized: trtmnt_sts.includes('1'), vaccinated: trtmnt_sts.includes('2') };
      dog.stages.push(stage(dg_stg_id, dog.svm_id, 0, { imge_url_tx, trtmnt_sts, ...done }));
    })
    .change('anmlbrth/updtknlimg', ({ body }) => {
      const row = findDog(body.dg_id).stages.find((it) => it.dg_stg_id === body.dg_stg_id);
      Object.assign(row!, { knl_sts: 'completed', knl_img_url_tx: body.knl_img_url_tx });
    });
