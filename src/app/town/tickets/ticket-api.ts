import { Injectable, inject } from '@angular/core';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';
import { Messages } from '../../providers/api-service/messages';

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
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);

  /** Null when there is nobody; undefined when the user has been told why, or the `owner` has asked anew. */
  async findAssignee(
    about: { tckt_ctgry_id?: number; tckt_sb_ctgry_id?: number; svm_id?: number | string },
    owner: object,
    failed: string,
  ): Promise<SupportAssignee | null | undefined> {
    const request = this.api.post<SupportAssignee[]>('support/employee', about);
    const found = await this.ask.data(request, { latest: owner, overlay: false, failed });
    return found && (found[0] ?? null);
  }

  /** The created ticket; undefined when it wasn't created, and the user has been told. A second tap does nothing. */
  async create(body: object, owner: object, failed: string): Promise<CreatedTicket | undefined> {
    const request = this.api.post<CreatedTicket>('admin/web/e-complaints/tickets', body);
    const reply = await this.ask.old(request, { once: owner, failed });
    if (reply?.status === 200 && reply.data) return reply.data;
    this.messages.toast(reply?.message, 3000);
    return undefined;
  }

  confirmCreated(message: string) {
    return this.messages.tell('Ticket Created', message, 'ok');
  }
}
