import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { SendOptions } from '@app/providers/records/delivery';
import { ArrivalChecks } from '@app/providers/records/arrival-checks';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { localDay } from '@app/providers/days';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { Form } from '@app/providers/records/request-tracker';
import { Loadable } from '@app/providers/loadable';
import { ArrivalCheck } from '@app/providers/records/sent-request';
import { sameId, sameValue } from '@app/providers/compare';
import { fillFromOtherKeys } from '@app/providers/legacy-values';
import { NewTicket, TicketGroup, TicketRow } from './tickets.records';

export const ALL_TICKETS_FILTER = { cc_tckt_sts_cd: '', tckt_src_id: '', wrd_id: '', CARD: 0 };
/** A filter for the tickets of the last 30 days. */
export const recentTicketsFilter = (tckt_ctgry_id: number | '' = '') => ({
  tckt_sb_ctgry_id: '',
  tckt_ctgry_id,
  dtFrom: localDay(30),
  dtTo: localDay(-1),
});
/** Code of the card that counts all tickets. */
export const REGISTERED_CARD_CODE = 4;

/** A user who receives new tickets. */
export interface SupportAssignee {
  usr_id: number;
  /** id of the user's team */
  tm_id?: number;
  pstn_id?: number;
  /** the user's name. Some replies have it in `usr_nm` instead */
  fst_nm?: string;
  usr_nm?: string;
  svm_id?: number;
}

export interface CreatedTicket {
  /** number of the new ticket */
  insertId: number;
}

/** A secretariat's list can't tell whether another secretariat's ticket is saved. */
export const limitToListedSvm = (arrivalCheck: ArrivalCheck, svm_id: () => unknown): ArrivalCheck => ({
  ...arrivalCheck,
  run: async (sent) => {
    const listedSvm = Number(svm_id());
    const hasArrived = await arrivalCheck.run(sent);
    return hasArrived === false && listedSvm && !sameId(listedSvm, sent.body.svm_id) ? undefined : hasArrived;
  },
});

/** Creates tickets, and finds out who receives them. See docs/sending.md. */
@Injectable({ providedIn: 'root' })
export class TicketApi {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly arrivalChecks = inject(ArrivalChecks);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  private readonly currentSecretariat = inject(CurrentSecretariat);

  /** Loads the users who receive tickets about a topic. New tickets go to the first one. */
  loadAssignees(
    assignees: Loadable<SupportAssignee[]>,
    topic: { tckt_ctgry_id?: number; tckt_sb_ctgry_id?: number; svm_id?: number | string },
    failed: string,
  ) {
    assignees.clear();
    return this.api.load(assignees, 'support/employee', {
      post: topic,
      failed,
      convert: (all: SupportAssignee[] | null) =>
        (all ?? []).map((it) => fillFromOtherKeys(it, { fst_nm: 'usr_nm', usr_nm: 'fst_nm' })),
    });
  }

  /** Waits for `loadAssignees()`. If this returns false, send no ticket: the user has been told why. */
  ensureAssigneesLoaded(list: Loadable<SupportAssignee[]>, form: Form, reload = list.reload) {
    const count = () => list.value().length;
    return this.overlay.ensureLoaded(form, {
      name: 'Who receives the ticket',
      list,
      findValue: count,
      reload,
    });
  }

  /** Sends a new ticket. If that fails, tells the user and returns undefined. */
  async create(
    ticket: NewTicket,
    options: Omit<SendOptions<CreatedTicket>, 'arrivalCheck'> & { sender: Form },
  ): Promise<CreatedTicket | undefined> {
    const sent = await this.records.add<CreatedTicket>({
      ...options,
      parent: 'none',
      request: () => ['admin/web/e-complaints/tickets', { attachments: [], tckt_type_id: 2, ...ticket }],
      requiredReplyData: 'insertId',
    });
    return sent?.data;
  }

  /**
   * If no reply comes, this check finds out whether the new ticket is saved. `public_in`: 1 for citizens' tickets, 0
   * for internal ones.
   */
  arrivalCheckForNewTicket(public_in: 0 | 1, tckt_ctgry_id?: number): ArrivalCheck {
    const svm_id = () => (public_in ? this.currentSecretariat.id() : this.session.workplace()?.svm_id) ?? '';
    const arrivalCheck = this.arrivalChecks.forNewRecord<TicketRow, TicketGroup[]>(() => ({
      rte: 'admin/app/e-complaints/gettickets/2',
      post: {
        ...ALL_TICKETS_FILTER,
        tckt_type_id: 2,
        sprt_usr_id: this.session.user()?.usr_id,
        griddata: REGISTERED_CARD_CODE,
        ...recentTicketsFilter(tckt_ctgry_id),
        public_in,
        ...(public_in
          ? { tckt_srce_id: '', svm_id: svm_id(), dept_id: 0 }
          : { ctzn_in: false, intrnl_in: false }),
        date: '',
        escltdIn: 0,
      },
      rowsIn: (groups) => groups.flatMap(({ details }) => details ?? []),
      idOf: ({ tckt_id }) => tckt_id,
      nameOf: ({ tckt_id, tckt_sb_ctgry_nm, lng_dscn_tx, tckt_dt }) =>
        [`#${tckt_id}`, tckt_sb_ctgry_nm, lng_dscn_tx, tckt_dt].filter(Boolean).join(', '),
      isSimilar: (ticket, { body }) => sameValue(ticket.lng_dscn_tx, body.lng_dscn_tx),
    }));
    return limitToListedSvm(arrivalCheck, svm_id);
  }

  showCreatedMessage(message: string) {
    return this.messages.showAlert('Ticket Created', message, 'ok');
  }
}
