import type { PlaceCounts } from '../../src/app/pages/grievances/grievances.records.ts';
import { SECRETARIATS, TOWN, TOWNS } from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import { CATEGORIES, SOURCES, tickets } from '../tickets.ts';
import type { StoredTicket } from '../tickets.ts';

type Choice = (ticket: StoredTicket) => boolean;

/** The count cards, by their code. */
const CARDS: Record<number, Choice> = {
  1: ({ clse_in }) => !clse_in,
  4: () => true,
  8: ({ tckt_sts_nm }) => tckt_sts_nm === 'Re-opened',
  10: ({ clse_in }) => clse_in === 1,
  11: ({ tckt_sts_nm }) => tckt_sts_nm === 'Escalated',
};

/** Whether a ticket has one of the values; an empty choice takes all. */
const among = (wanted: unknown, value: unknown) => {
  const ids = [wanted ?? ''].flat().filter((id) => id !== '' && Number(id) !== 0);
  return !ids.length || ids.some((id) => Number(id) === Number(value));
};

/** The tickets that a list query or a filter asks for. */
function chosen(query: Call['body']): StoredTicket[] {
  const from = query.dtFrom || query.date1;
  const to = query.dtTo || query.date2;
  return tickets.filter(
    (it) =>
      (query.public_in === undefined || it.public_in === Number(query.public_in)) &&
      among(query.tckt_ctgry_id, it.tckt_ctgry_id) &&
      among(query.tckt_sb_ctgry_id, it.tckt_sb_ctgry_id) &&
      among(query.tckt_srce_id, it.tckt_srce_id) &&
      among(query.svm_id, it.svm_id) &&
      among(query.dept_id ?? query.dprt_id, it.dprt_id) &&
      (!from || it.raised >= new Date(`${from}T00:00`).getTime()) &&
      (!to || it.raised <= new Date(`${to}T23:59:59`).getTime()),
  );
}

const byCategory = ({ body }: Call) => {
  const rows = chosen(body).filter(CARDS[body.griddata] ?? CARDS[4]);
  return CATEGORIES.map(({ tckt_ctgry_id, tckt_ctgry_nm }) => ({
    tckt_ctgry_nm,
    details: rows.filter((it) => it.tckt_ctgry_id === tckt_ctgry_id).map(({ history, ...row }) => row),
  })).filter(({ details }) => details.length);
};

const counts = ({ params: { pub, svm, dept, ctgry }, body }: Call) => {
  const filter = Array.isArray(body) ? {} : body;
  const rows = chosen({ ...filter, public_in: pub, svm_id: svm, dept_id: dept, tckt_ctgry_id: ctgry });
  const count = (card: number) => rows.filter(CARDS[card]).length;
  return [
    { inprogress: count(1), closed: count(10), Esclated: count(11), reopned: count(8), total: count(4) },
  ];
};

/** By town, or by secretariat of one town. The samples are of the first town; the others have fewer. */
const byPlace = ({ body }: Call): PlaceCounts[] => {
  const counted = (place: PlaceCounts): PlaceCounts => {
    const rows = chosen({ ...body, public_in: 1, svm_id: place.svm_id });
    const count = (choice: Choice) =>
      Math.ceil(rows.filter(choice).length / (place.ulb_id - TOWN.ulb_id + 1));
    const [opn_tkt_ct, cls_tkt_ct] = [count(({ clse_in }) => !clse_in), count(({ clse_in }) => !!clse_in)];
    const sla_tkt_ct = count(({ sla_brcd_in }) => !!sla_brcd_in);
    return { ...place, tckt_ct: opn_tkt_ct + cls_tkt_ct, opn_tkt_ct, cls_tkt_ct, sla_tkt_ct };
  };
  const town = TOWNS.find(({ ulb_id }) => ulb_id === Number(body.ulb_id));
  return town
    ? SECRETARIATS.map(({ svm_id, svm_nm }) => counted({ ...town, svm_id, svm_nm }))
    : TOWNS.map(counted);
};

export default (api: Api) =>
  api
    .post('admin/app/e-complaints/gettickets/:type', byCategory)
    .post('admin/app/e-complaints/gettickets', byPlace)
    .get('open/ulbs', () => TOWNS)
    .post('admin/app/e-complaints/ticket', byCategory)
    .post('admin/app/e-complaints/ticket/count/:type/:pub', counts)
    .post('admin/app/e-complaints/ticket/count/:type/:pub/:ctgry', counts)
    .get('admin/app/e-complaints/ticket/count/:type/:pub/:ctgry', counts)
    .post('admin/app/e-complaints/ticket/count/:type/:pub/:svm/:dept', counts)
    .get('open/grievances/ticket/categories/sub-categories/:pub', ({ params }) =>
      CATEGORIES.filter(({ public_in }) => public_in === Number(params['pub'])),
    )
    .get('open/grievances/ticket/source', () => SOURCES)
    .post('support/grievances/search', ({ body }) =>
      tickets.filter(
        ({ tckt_id, ctzn_ph }) =>
          (body.tckt_id && tckt_id === Number(body.tckt_id)) || (body.ctzn_ph && ctzn_ph === body.ctzn_ph),
      ),
    );
