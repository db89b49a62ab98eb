import type { FeedbackListRow, Question } from '@app/pages/grievances/feedback/feedback.records';
import type { TicketFeedback } from '@app/pages/grievances/tickets/grievances.records';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { filterTickets, formatMoment, findTicket } from '../tickets.ts';

const YES_NO = [
  { optn_id: 1, optn_nm: 'Yes' },
  { optn_id: 2, optn_nm: 'No' },
];

/** Questions about a closed ticket, with every kind of answer. */
const TICKET_QUESTIONS: Question[] = [
  {
    qstn_nm: 'Was the work done well?',
    details: [{ qstn_type_nm: 'Single Select', radiooptions: YES_NO }],
  },
  { qstn_nm: 'After how many days did somebody come?', details: [{ qstn_type_nm: 'Int' }] },
  { qstn_nm: 'What did you pay, in rupees?', details: [{ qstn_type_nm: 'Decimal' }] },
  { qstn_nm: 'Who came?', details: [{ qstn_type_nm: 'Text' }] },
  { qstn_nm: 'మీ అభిప్రాయం', details: [{ qstn_type_nm: 'text_area' }] },
];

const FACILITY_QUESTIONS: Question[] = [
  { qstn_nm: 'Is it clean?', details: [{ qstn_type_nm: 'Single Select', radiooptions: YES_NO }] },
  { qstn_nm: 'Is there water?', details: [{ qstn_type_nm: 'Single Select', radiooptions: YES_NO }] },
  { qstn_nm: 'What is missing?', details: [{ qstn_type_nm: 'text_area' }] },
];

interface Feedback {
  date: string;
  answers: NonNullable<FeedbackListRow['atchmnts']>;
}

const HOUR_MS = 3_600_000;

const postedFeedback = new Map<number, Feedback>();

const createSampleFeedback = (closedAt: number): Feedback => ({
  date: formatMoment(closedAt + HOUR_MS),
  answers: [
    { qstn_nm: 'Was the work done well?', hndlr_tx: 'single_select', optn_nm: 'Yes', ans_ys_in: 1 },
    {
      qstn_nm: 'మీ అభిప్రాయం',
      hndlr_tx: 'text',
      fdbck_vl: 'Quick, but the mud was left beside the road.',
      ans_ys_in: 0,
    },
  ],
});

function findFeedback(id: number | string): Feedback | undefined {
  const { clse_in, closedAt = 0 } = findTicket(id) ?? {};
  return (
    postedFeedback.get(Number(id)) ??
    (clse_in && closedAt + HOUR_MS < Date.now() ? createSampleFeedback(closedAt) : undefined)
  );
}

const ticketFeedback = ({ params }: Call): TicketFeedback[] => {
  const feedback = findFeedback(params['id']);
  return feedback ? [{ fdbck_ts: feedback.date, qstn: feedback.answers }] : [];
};

const list = ({ me }: Call): FeedbackListRow[] =>
  [...filterTickets({ tckt_type_id: 3 }, me), ...filterTickets({ public_in: 1 }, me)].flatMap((ticket) => {
    const feedback = findFeedback(ticket.tckt_id);
    const { tckt_id, tckt_sts_nm, tckt_ctgry_nm, tckt_sb_ctgry_nm, lng_dscn_tx, ctzn_nm } = ticket;
    const row = { tckt_id, tckt_sts_nm, tckt_ctgry_nm, tckt_sb_ctgry_nm, lng_dscn_tx, ctzn_nm };
    return feedback ? [{ ...row, date: feedback.date, atchmnts: feedback.answers }] : [];
  });

function save({ body }: Call) {
  const questions: Question[] | undefined = body.qstns;
  if (!questions?.length) return new Refusal('There are no answers');
  const answers = questions.flatMap(({ qstn_nm, details }) =>
    (details ?? []).map(({ radiooptions, optn_id, valve }) => ({
      qstn_nm,
      hndlr_tx: radiooptions ? 'single_select' : 'text',
      optn_nm: radiooptions?.find((it) => String(it.optn_id) === optn_id)?.optn_nm,
      fdbck_vl: valve == null ? undefined : String(valve),
      ans_ys_in: optn_id === '2' ? 0 : 1,
    })),
  );
  const comment = {
    qstn_nm: body.rate ? `Comment, ${body.rate} of 5 stars` : 'Comment',
    hndlr_tx: 'text',
    fdbck_vl: body.cmnt_tx,
  };
  if (body.subcategory)
    postedFeedback.set(Number(body.subcategory.tckt_id), {
      date: formatMoment(),
      answers: [...answers, { ...comment, ans_ys_in: (body.rate ?? 3) > 2 ? 1 : 0 }],
    });
  return { saved: 1 };
}

export default (api: Api) =>
  api
    .get('support/feedback/svm/details', list)
    .get('support/feedback/questions/:category', () => TICKET_QUESTIONS)
    .get('ctpt/feedback/questions', () => FACILITY_QUESTIONS)
    .get('ctpt/feedback/details/:id', ticketFeedback)
    .change('support/feedback/answers', save);
