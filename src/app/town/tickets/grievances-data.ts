import { Injectable, inject } from '@angular/core';
import { ApiService } from '../../providers/api-service/api.service';
import { route } from '../../providers/api-service/route';

/** The server's ticket routes, for every screen that shows or changes tickets. */
@Injectable({ providedIn: 'root' })
export class GrievancesData {
  private readonly http = inject(ApiService);

  /** Tickets by category, or their numbers by place: the route decides. */
  getList<T>(rte: string, filter: object) {
    return this.http.post<T>(rte, filter);
  }

  gettcktCount<T>(rte: string, filter: object) {
    return this.http.post<T>(rte, filter);
  }

  /** Categories and sources. */
  getcategorys<T>(rte: string) {
    return this.http.get<T>(rte);
  }

  gettckthstry<T>(tckt_id: number | string) {
    return this.http.get<T>(route`open/grievances/ticket/${tckt_id}/history/grouped`);
  }

  /** Marks a ticket as seen by the user. */
  ticketviewupdate(tckt_id: number | string) {
    return this.http.get(route`open/grievances/ticket/update/time/${tckt_id}`);
  }

  submitCmnt(rte: string, comment: object) {
    return this.http.post(rte, comment);
  }

  /** Who something can be escalated to. */
  getEscltnUser<T>(rte: string) {
    return this.http.get<T>(rte);
  }

  EscltTckt(rte: string, escalation: object) {
    return this.http.post(rte, escalation);
  }

  getWards<T>() {
    return this.http.get<T>('open/wards');
  }

  /** The secretariats of a ward. */
  schvlymFnctn<T>(ward: { wrd_id: number }) {
    return this.http.post<T>(route`open/ward/sachivalayams/${ward.wrd_id}`, ward);
  }

  /** The secretariats of a district, by the ids that its user's place holds. */
  getSiSvmLst<T>(rte: string, svm_id: unknown) {
    return this.http.post<T>(rte, svm_id);
  }
}
