import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { SendOptions } from '@app/providers/records/delivery';
import { LostReplies } from '@app/providers/records/lost-replies';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { Session } from '@app/providers/api-service/session';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { localDay } from '@app/providers/days';
import { Cover } from '@app/providers/cover';
import { Form } from '@app/providers/records/unconfirmed';
import { Loaded } from '@app/providers/loaded';
import { Finder } from '@app/providers/records/sent';
import { sameId, sameValue } from '@app/providers/same';
import { byEitherName } from '@app/providers/stored';
import { NewTicket, TicketGroup, TicketRow } from './tickets.records';

/** What lists of tickets are asked for beside their own choices. */
export const EVERY_TICKET = { cc_tckt_sts_cd: '', tckt_src_id: '', wrd_id: '', CARD: 0 };
/** Narrows a list to where a new ticket is found: all of them would be thousands. */
export const newTickets = (tckt_ctgry_id: number | '' = '') => ({
  tckt_sb_ctgry_id: '',
  tckt_ctgry_id,
  dtFrom: localDay(30),
  dtTo: localDay(-1),
});
/** The card that counts all of them. */
export const REGISTERED = 4;

/** Who will receive a ticket. */
export interface SupportAssignee {
  usr_id: number;
  /** team */
  tm_id?: number;
  /** position */
  pstn_id?: number;
  /** name: both keys hold it */
  fst_nm?: string;
  usr_nm?: string;
  /** secretariat */
  svm_id?: number;
}

export interface CreatedTicket {
  /** number of the new ticket */
  insertId: number;
}

/** Only those of one secretariat are listed: whether one for another was made can't be told. */
export const amongOwn = (finder: Finder, svm_id: () => unknown): Finder => ({
  ...finder,
  find: async (sent) => {
    const own = Number(svm_id());
    const found = await finder.find(sent);
    return found === false && own && !sameId(own, sent.body.svm_id) ? undefined : found;
  },
});

/** Raising a ticket: who receives it, sending it, and telling the number it got. */
@Injectable({ providedIn: 'root' })
export class TicketApi {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly lost = inject(LostReplies);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  private readonly svm = inject(SvmInUse);

  /** Who receives tickets about something; the first of them counts. */
  findAssignee(
    into: Loaded<SupportAssignee[]>,
    about: { tckt_ctgry_id?: number; tckt_sb_ctgry_id?: number; svm_id?: number | string },
    failed: string,
  ) {
    into.clear();
    return this.ask.load(into, 'support/employee', {
      post: about,
      failed,
      as: (all: SupportAssignee[] | null) =>
        (all ?? []).map((it) => byEitherName(it, { fst_nm: 'usr_nm', usr_nm: 'fst_nm' })),
    });
  }

  /** Whether it is known who receives a ticket, or that nobody does; else the user has been told. */
  knowsAssignee(list: Loaded<SupportAssignee[]>, from: Form, again = list.again) {
    const its = () => list.value().length;
    return this.cover.settled(from, { name: 'Who receives the ticket', list, its, again });
  }

  /** The created ticket; undefined when there is none, and the user has been told. */
  async create(
    ticket: NewTicket,
    options: Omit<SendOptions<CreatedTicket>, 'finder'> & { from: Form },
  ): Promise<CreatedTicket | undefined> {
    const sent = await this.records.add<CreatedTicket>({
      ...options,
      under: 'nothing',
      request: () => ['admin/web/e-complaints/tickets', { attachments: [], tckt_type_id: 2, ...ticket }],
      needs: 'insertId',
    });
    return sent?.data;
  }

  /**
   * Finds a new ticket among those of its category: of citizens, or internal ones. The question is that of their list,
   * without whatever the user has narrowed that to.
   */
  finderForNew(public_in: 0 | 1, tckt_ctgry_id?: number): Finder {
    const svm_id = () => (public_in ? this.svm.id() : this.session.workplace()?.svm_id) ?? '';
    const finder = this.lost.forNew<TicketRow, TicketGroup[]>(() => ({
      rte: 'admin/app/e-complaints/gettickets/2',
      post: {
        ...EVERY_TICKET,
        tckt_type_id: 2,
        sprt_usr_id: this.session.user()?.usr_id,
        griddata: REGISTERED,
        ...newTickets(tckt_ctgry_id),
        public_in,
        ...(public_in
          ? { tckt_srce_id: '', svm_id: svm_id(), dept_id: 0 }
          : { ctzn_in: false, intrnl_in: false }),
        date: '',
        escltdIn: 0,
      },
      rows: (groups) => groups.flatMap(({ details }) => details ?? []),
      idOf: ({ tckt_id }) => tckt_id,
      nameOf: ({ tckt_id, tckt_sb_ctgry_nm, lng_dscn_tx, tckt_dt }) =>
        [`#${tckt_id}`, tckt_sb_ctgry_nm, lng_dscn_tx, tckt_dt].filter(Boolean).join(', '),
      isLike: (ticket, { body }) => sameValue(ticket.lng_dscn_tx, body.lng_dscn_tx),
    }));
    return amongOwn(finder, svm_id);
  }

  confirmCreated(message: string) {
    return this.messages.tell('Ticket Created', message, 'ok');
  }
}
