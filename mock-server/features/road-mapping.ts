import type { AssessmentMappingRow } from '@app/pages/roads/assessments/assesments-mapping.records';
import type { RoadGate, RoadGateSummary } from '@app/pages/roads/gates/road-gates.records';
import type { Api, Call } from '../api.ts';
import { Refusal } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { ROADS } from '../roads.ts';
import type { Road } from '../roads.ts';

export const menu: MenuEntry[] = [
  {
    name: 'Assesment List Dashboard',
    address: '/assesmentsmapping',
    group: 'Roads',
    visibleTo: ['engineer'],
  },
  {
    name: 'Roadwise Gates List Dashboard',
    address: '/roadgatemapping',
    group: 'Roads',
    visibleTo: ['engineer'],
  },
];

interface Assessment extends AssessmentMappingRow {
  svm_id: number;
  rd_id: number | null;
  gate_id: number | null;
}

const OWNERS = ['Padma R.', 'Imran S.', 'వెంకట రావు', 'Anita Joseph', 'కమల', 'Farida B.', 'Venkat L.'];

const findRoadName = (rd_id: number | null) => ROADS.find((road) => road.rd_id === rd_id)?.rd_nm ?? null;

const createGate = ({ rd_id, rd_nm, svm_id, svm_nm }: Road, number: number): RoadGate => ({
  gate_id: rd_id * 1000 + number,
  gate_nm: `Gate-${number}`,
  ...{ rd_id, rd_nm, svm_id, svm_nm },
});

const GATES = ROADS.flatMap((road, at) => Array.from({ length: at % 4 }, (_, i) => createGate(road, i + 1)));

const gatesOnRoad = (rd_id: unknown) => GATES.filter((gate) => gate.rd_id === Number(rd_id));
/** Sample assessments. Not all have a road or a gate. */
const ASSESSMENTS = [...Map.groupBy(ROADS, ({ svm_id }) => svm_id)].flatMap(([svm_id, roads]) =>
  Array.from({ length: 46 }, (_, i): Assessment => {
    const rd_id = i % 3 ? roads[i % roads.length].rd_id : null;
    return {
      svm_id,
      sno: i + 1,
      asmnt_id: svm_id * 100 + i,
      asmnt_nu: Number(`10${svm_id}0${1000 + i * 7}`),
      dr_nu: i % 9 ? `${3 + (i % 6)}-${12 + i}` : null,
      ownr_nm: OWNERS[i % OWNERS.length],
      mbl_nu: `90000${20_000 + i * 31}`,
      rd_id,
      gate_id: (i % 2 && gatesOnRoad(rd_id)[0]?.gate_id) || null,
    };
  }),
);

const findRoad = (rd_id: unknown) => ROADS.find((road) => road.rd_id === Number(rd_id))!;
const assessmentsAtGate = (gate_id: unknown) => ASSESSMENTS.filter((it) => it.gate_id === gate_id);

const findRequestedAssessments = ({ body, me }: Call) =>
  ASSESSMENTS.filter(({ svm_id }) => svm_id === (body.svm_id ?? me.user.lctn?.svm_id));

function assign({ body: { asmnt, road } }: Call) {
  for (const id of [asmnt].flat()) {
    const it = ASSESSMENTS.find(({ asmnt_id }) => asmnt_id === id)!;
    if (it.rd_id !== Number(road)) Object.assign(it, { rd_id: Number(road), gate_id: null });
  }
}

const createRoadSummaries = ({ body }: Call): RoadGateSummary[] =>
  ROADS.filter(({ svm_id }) => svm_id === body.svm_id).map(({ rd_id, rd_nm, svm_id, svm_nm }, i) => ({
    sno: i + 1,
    ...{ rd_id, rd_nm, svm_id, svm_nm },
    countgates: gatesOnRoad(rd_id).length,
    countasmnts: ASSESSMENTS.filter((it) => it.rd_id === rd_id).length,
  }));

function removeGate({ body }: Call<RoadGate>) {
  if (assessmentsAtGate(body.gate_id).length) throw new Refusal('This gate still has assessments');
  const at = GATES.findIndex(({ gate_id }) => gate_id === body.gate_id);
  if (at < 0) throw new Refusal('This gate no longer exists');
  GATES.splice(at, 1);
}

const setGateOfAssessment = (id: unknown, gate_id: number | null) =>
  void Object.assign(
    ASSESSMENTS.find(({ asmnt_id }) => asmnt_id === id)!,
    { gate_id },
  );

export default (api: Api) =>
  api
    .post('wrkMnt/dashboard/assesmentsdta', (call) => {
      const { shwrdshvng, shwrdsnothvng, rcrd_lngth } = call.body;
      return findRequestedAssessments(call)
        .filter(({ rd_id }) => shwrdshvng === shwrdsnothvng || (shwrdshvng === 'true') === !!rd_id)
        .slice(rcrd_lngth, rcrd_lngth + 20)
        .map((it) => ({ ...it, rdnm: findRoadName(it.rd_id) }));
    })
    .post('wrkMnt/dashboard/assesmentsdta/cnts', (call) => {
      const all = findRequestedAssessments(call);
      const wthrdnmcnt = all.filter(({ rd_id }) => rd_id).length;
      return [{ countasmntid: all.length, wthrdnmcnt, wthoutrdnmcnt: all.length - wthrdnmcnt }];
    })
    .post('wrkmnt/rdslstasmnt', ({ body }) =>
      ROADS.filter(({ svm_id }) => svm_id === body.svm_id).map(({ rd_id, rd_nm }) => ({ rd_id, rd_nm })),
    )
    .change('wrkmnt/update/rdslstasmnt', assign)
    .post('wrkMnt/dashboard/roadwsegtedta', createRoadSummaries)
    .post('wrkMnt/dashboard/crntrddta', ({ body }) =>
      gatesOnRoad(body.rd_id).map((gate) => ({ ...gate, asmntcnt: assessmentsAtGate(gate.gate_id).length })),
    )
    .post('wrkMnt/dashboard/getmaxgteid', ({ body }) => gatesOnRoad(body.rd_id).slice(-1))
    .change('wrkMnt/dashboard/addgte', ({ body }) => {
      GATES.push(createGate(findRoad(body.rd_id), Number(body.newgte.split('-')[1])));
    })
    .change('wrkMnt/dashboard/rmvgte', removeGate)
    .post('wrkMnt/dashboard/getgtewseasmnt', ({ body }) =>
      assessmentsAtGate(body.gate_id ?? body.gt_id).map((it) => ({
        ...it,
        rd_nm: body.rd_nm,
        svm_nm: body.svm_nm,
      })),
    )
    .post('wrkMnt/dashboard/getasmntforslctdrd', ({ body }) =>
      ASSESSMENTS.filter(({ rd_id, gate_id }) => rd_id === body.rd_id && !gate_id),
    )
    .change('wrkMnt/dashboard/mpasmnt', ({ body }) => setGateOfAssessment(body.slctdasmnt, body.gt_id))
    .change('wrkMnt/dashboard/rmvunmpasmntgte', ({ body }) => setGateOfAssessment(body.asmnt_id, null));
