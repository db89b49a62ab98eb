import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Ask, ReadOptions } from './ask';
import { Bare } from './http.service';

/** Where the scans are kept: a server of its own. */
const SCANS = `${environment.collection}/apiv1`;
/** The micro-pocket whose gates are scanned. */
const MICRO_POCKET = 30000;

/** One gate in a month, "01" to "12". */
export interface GateMonth {
  dt: string;
  gte_id: number | string;
}

/** The scans of gates' tags. They come as the whole reply, undefined when there is none. */
@Injectable({ providedIn: 'root' })
export class DUVKApiService {
  private readonly ask = inject(Ask);

  getMpDashboardData = <T>({ date }: { date: string }) =>
    this.read<T>(`${SCANS}/mpDashboard/scan/streetWiseGatesScans`, {
      from_dt: date,
      to_dt: date,
      mp_id: MICRO_POCKET,
    });
  getMpMonthlyScan = <T>({ dt, gte_id }: GateMonth, options?: ReadOptions) =>
    this.read<T>(`${SCANS}/mcrpktGtsMnthlyScndNtscndDtls`, { dt, gte_id }, options);

  private read<T>(rte: string, data: object, options?: ReadOptions) {
    return this.ask.reply<T>(rte, { ...options, post: new Bare(data) });
  }
}
