import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Ask, ReadOptions } from '@app/providers/api-service/ask';
import { Bare } from '@app/providers/api-service/http.service';

/** Where the scans are kept: a server of its own. */
const SCANS = `${environment.collection}/apiv1`;

/** One gate in a month, "01" to "12". */
interface GateMonth {
  dt: string;
  gte_id: number | string;
}

/** The scans of gates' tags. They come as the whole reply, undefined when there is none. */
@Injectable({ providedIn: 'root' })
export class DUVKApiService {
  private readonly ask = inject(Ask);

  getMpMonthlyScan<T>({ dt, gte_id }: GateMonth, options?: ReadOptions) {
    const post = new Bare({ dt, gte_id });
    return this.ask.reply<T>(`${SCANS}/mcrpktGtsMnthlyScndNtscndDtls`, { ...options, post });
  }
}
