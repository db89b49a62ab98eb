/*
 * Serves a single ticket with its history and construction report, and applies the actions on it:
 * comment, reopen, escalate and close. The handlers work on the shared ticket objects, so a change
 * shows up in later requests. Commenting and closing both write the history first and set the
 * status afterwards.
 */
import type { ConstructionDetails } from '@app/pages/grievances/tickets/grievances.records';
import { TOWN } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import {
  ESCALATION_USERS,
  escalate,
  setStatus,
  toStaff,
  addToHistory,
  findTicket,
  tickets,
} from '../tickets.ts';
import type { StoredTicket } from '../tickets.ts';

const REASONS = ['Work completed', 'Already solved', 'Not in this town', 'Duplicate ticket'].map(
  (rsn_nm, i) => ({ rsn_id: i + 1, rsn_nm }),
);

/**
 * Throws instead of returning undefined, so callers can use the result directly. `comment` and
 * `close` call it before they change anything, so an unknown id leaves no trace.
 */
function requireTicket({ params }: Call): StoredTicket {
  const ticket = findTicket(params['id']);
  if (!ticket) throw new Refusal('Ticket not found');
  return ticket;
}

/** The report on the building site, for all sample tickets about building works. */
const SAMPLE_CONSTRUCTION: ConstructionDetails = {
  cnstrctn_typ: 'Deviation to the approved plan',
  cnstrctn_stg: 'Slab',
  ownr_nm: 'లక్ష్మీనారాయణ',
  ownr_ph: '9000000144',
  ownr_age: 52,
  hsbnd_nm: 'Subba Rao',
  clny_nm: 'Weavers Colony',
  ste_ar: '180 sq. yards',
  srvy_nm: '214/3B',
  ulb: TOWN.ulb_nm,
  district: 'Godavari East',
};

// Runs once at load. These tickets all share one report object, so editing a field of it would
// change every one of them; replace the object instead.
for (const ticket of tickets) if (ticket.hndlr_in) ticket.construction = SAMPLE_CONSTRUCTION;

/**
 * Copies the ticket without its two bulky parts, which have routes of their own. The stored ticket
 * keeps them.
 */
const withoutHistory = ({ history, construction, ...ticket }: StoredTicket) => ticket;

/** `base64` contains the photo's address, because `parseBody()` has stored the image already. */
const photo = ({ url, base64, fl_type }: { url?: string; base64?: string; fl_type: string }) => ({
  atcht_url_tx: url ?? base64,
  fl_type,
});

function comment(call: Call) {
  const { cmnt_tx, atchmnts, lat, lng, r_in, inspct_in } = call.body;
  const ticket = requireTicket(call);
  const by = toStaff(call.me);
  const ky_nm = inspct_in ? 'Inspection' : 'Comment';
  // The text and its photos form one history entry: the text part first, then one part per photo.
  addToHistory(ticket, by, [{ ky_nm, cmnt_tx }, ...atchmnts.map(photo)], { lat, lng });
  if (!r_in) return;
  // Removes the remark and reason that `close` stored, so a reopened ticket no longer shows them.
  // They remain in the history.
  Object.assign(ticket, { cmnt_tx: undefined, rsn_id: undefined });
  setStatus(ticket, 'Re-opened', by);
}

function close(call: Call) {
  const { cmnt_tx, selectedReason, attachments } = call.body;
  const ticket = requireTicket(call);
  const by = toStaff(call.me);
  // The match is strict, so the id must arrive as a number. An unknown one leaves the reason's
  // name undefined.
  const reason = REASONS.find(({ rsn_id }) => rsn_id === selectedReason)?.rsn_nm;
  addToHistory(ticket, by, [
    { ky_nm: 'Closure Reason', crntname: reason, cmnt_tx },
    ...attachments.map(photo),
  ]);
  Object.assign(ticket, { cmnt_tx, rsn_id: selectedReason });
  setStatus(ticket, 'Closed', by);
}

/**
 * For the construction route, `[x ?? []].flat()` gives a list of one report, or an empty list if
 * the ticket has none.
 */
export default (api: Api) =>
  api
    .get('support/ticket/details/:id', (call) => [withoutHistory(requireTicket(call))])
    .get('open/grievances/ticket/update/time/:id', (call) => {
      // Reading has a side effect here: it resets the unread counter on the stored ticket.
      requireTicket(call).unviewed_ct = 0;
    })
    .get('open/grievances/ticket/:id/history/grouped', (call) => requireTicket(call).history)
    .post('support/grievances/tickets', ({ body }) =>
      tickets.filter(({ ctzn_id }) => ctzn_id === Number(body.ctzn_id)).map(withoutHistory),
    )
    .change('support/grievances/tickets/:id/comment', comment)
    .get('support/construction/details/:id', (call) => [requireTicket(call).construction ?? []].flat())
    .get('support/ticket/Escalations/users/:id', () => [ESCALATION_USERS])
    .change('support/ticket/Escalations', (call) => {
      const { tckt_id, escltnLvl } = call.body;
      // This check runs before `escalate`, so without a recipient the ticket stays as it is.
      if (!escltnLvl) return new Refusal('Select who receives the ticket');
      return escalate(findTicket(tckt_id)!, escltnLvl, toStaff(call.me));
    })
    .get('admin/web/e-complaints/ticket/closure-reasons', () => REASONS)
    .get('admin/web/e-complaints/tickets/:id/2', (call) => {
      // This route names the address `addr_tx`, unlike the stored field, so it is renamed in a
      // copy.
      const { addrs_tx: addr_tx, ...ticket } = withoutHistory(requireTicket(call));
      return [{ ...ticket, addr_tx }];
    })
    .put('admin/web/e-complaints/ticket/:id', close);
