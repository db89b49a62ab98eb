import type {
  BoundaryRequest,
  BoundaryRow,
  NearbyRow,
} from '@app/pages/property/assessments/boundary/boundary.records';
import type { Outline } from '@app/pages/property/assessments/boundary/outline';
import type { Api, Call } from '../api.ts';

interface Boundary extends NearbyRow {
  elmnt_id: number;
  /** id of the assessment or the apartment */
  assessment: string;
  outline: Outline;
}

const createOutline = (south: number, west: number, north: number, east: number): Outline =>
  [
    [north, west],
    [north, east],
    [south, east],
    [south, west],
  ].map(([up, right]) => [16.506 + up / 1e4, 80.628 + right / 1e4]);

const boundaries: Boundary[] = [
  { elmnt_nm: 'Sri Lakshmi Stores', outline: createOutline(-1, 1, 1, 3) },
  { elmnt_nm: 'సుజాత', outline: createOutline(-1, 3, 1, 4.5) },
  { elmnt_nm: '', outline: createOutline(1.6, -1, 3.2, 1.5) },
].map((row, i) => ({ ...row, elmnt_id: 88001 + i, assessment: `${1050 + i}` }));

const toRow = ({ assessment, outline, ...row }: Boundary): NearbyRow => ({
  ...row,
  asmnt_id: assessment,
  bndry_jsn: JSON.stringify(outline),
});

export const findOutline = (id: unknown) => boundaries.find((it) => it.assessment === `${id}`)?.outline;

function save({ body }: Call<BoundaryRequest>) {
  const { elmnt_id, boundary_coordinates: outline } = body;
  const assessment = `${body.asmnt_id ?? body.aprtmnt_id}`;
  const known = boundaries.find((it) => it.elmnt_id === elmnt_id);
  if (known) known.outline = outline;
  else boundaries.push({ elmnt_id: 88001 + boundaries.length, assessment, outline });
}

export default (api: Api) =>
  api
    .get('assessments/:id/boundary', ({ params }): BoundaryRow[] =>
      boundaries.filter((it) => it.assessment === params['id']).map(toRow),
    )
    .get('assessments/nearby-polygons/:lat/:lng/:id', () => boundaries.map(toRow))
    .change('assessments/boundary', save);
