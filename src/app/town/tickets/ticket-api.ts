import { Injectable, inject } from '@angular/core';
import { Ask, SendOptions } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { Loaded } from '@app/providers/loaded';
import { NewTicket } from './tickets.records';

/** Who will receive a ticket. */
export interface SupportAssignee {
  usr_id: number;
  /** team */
  tm_id?: number;
  /** position */
  pstn_id?: number;
  /** name, under either key */
  fst_nm?: string;
  usr_nm?: string;
  /** secretariat */
  svm_id?: number;
}

export interface CreatedTicket {
  /** number of the new ticket */
  insertId: number;
}

/** Raising a ticket: who receives it, sending it, and telling the number it got. */
@Injectable({ providedIn: 'root' })
export class TicketApi {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);

  /** Who receives tickets about something; the first of them counts. */
  findAssignee(
    into: Loaded<SupportAssignee[]>,
    about: { tckt_ctgry_id?: number; tckt_sb_ctgry_id?: number; svm_id?: number | string },
    failed: string,
  ) {
    into.clear();
    return this.ask.load(into, 'support/employee', { post: about, failed });
  }

  /** The created ticket; undefined when there is none, and the user has been told. */
  async create(ticket: NewTicket, options: SendOptions<CreatedTicket>): Promise<CreatedTicket | undefined> {
    const body = { attachments: [], tckt_type_id: 2, ...ticket };
    const sent = await this.ask.send<CreatedTicket>('admin/web/e-complaints/tickets', body, {
      ...options,
      needs: 'insertId',
    });
    return sent?.data;
  }

  confirmCreated(message: string) {
    return this.messages.tell('Ticket Created', message, 'ok');
  }
}
