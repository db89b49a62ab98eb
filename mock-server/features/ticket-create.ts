/*
 * Supplies the choices for a new ticket, looks up the citizen by phone number and stores the
 * result. Construction details arrive in a second request, which needs the id that the first one
 * returned.
 */
import type { Api } from '../api.ts';
import { SECRETARIATS } from '../accounts.ts';
import {
  CATEGORIES,
  ESCALATION_LEVELS,
  SOURCES,
  addTicket,
  toStaff,
  findTicket,
  tickets,
} from '../tickets.ts';

/** Each ward has one secretariat. */
const WARDS = SECRETARIATS.map(({ svm_id, svm_nm }) => ({
  wrd_id: svm_id - 490,
  wrd_nu: svm_id - 500,
  wrd_nm: `Ward ${svm_id - 500}, ${svm_nm.replace(/-\d$/, '')}`,
}));

/**
 * Ward ids are `svm_id - 490`, and the secretariat lookup subtracts the same number, so both must
 * change together. Secretariat 503 has ward id 13 and ward number 3. The customer search takes
 * name and address from the first ticket with that phone number.
 */
export default (api: Api) =>
  api
    .get('open/getcatgry/:pub', ({ params }) =>
      CATEGORIES.filter(({ public_in }) => public_in === Number(params['pub'])),
    )
    .get('support/grievances/srceLst', () => SOURCES)
    .get('open/wards', () => WARDS)
    .post('open/ward/sachivalayams/:ward', ({ params }) =>
      SECRETARIATS.filter(({ svm_id }) => svm_id - 490 === Number(params['ward'])),
    )
    .post('open/svmLst', () => SECRETARIATS)
    .post('admin/web/customer/search', ({ body }) =>
      tickets
        .filter(({ ctzn_ph }) => ctzn_ph === body.ctzn_ph)
        .slice(0, 1)
        .map(({ ctzn_id, ctzn_nm, addrs_tx }) => ({ ctzn_id, ctzn_nm, addr_tx: addrs_tx })),
    )
    .post('support/employee', ({ body }) => {
      const { usr_id, name, pstn_id } = ESCALATION_LEVELS[0];
      // The form may send either the code or the numeric id. With no match, the answer has an
      // undefined `svm_id`.
      const svm = SECRETARIATS.find((it) => [it.svm_qdrn_cd, it.svm_id].includes(body.svm_id));
      return [{ usr_id, usr_nm: name, tm_id: 3, pstn_id, svm_id: svm?.svm_id }];
    })
    .change('admin/web/e-complaints/tickets', ({ body, me }) => ({
      insertId: addTicket(body, toStaff(me)).tckt_id,
    }))
    .change('support/construction/form', ({ body: { postdata: found, tckt_id: created } }) => {
      // `created` is the whole answer of the ticket request, hence `insertId`. The ticket must
      // exist by now.
      findTicket(created.insertId)!.construction = {
        cnstrctn_typ: found.cnstrctn_typ,
        cnstrctn_stg: found.cnstrctn_stg,
        ownr_nm: found.Owner,
        ownr_ph: found.phone,
        ownr_age: found.age,
        hsbnd_nm: found.Father,
        clny_nm: found.Locality,
        ste_ar: found.area,
        srvy_nm: found.Survey,
        ulb: found.ULB,
        district: found.District,
      };
    });
