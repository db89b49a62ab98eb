import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Api, ReadOptions } from '@app/providers/api-service/api';
import { Bare } from '@app/providers/api-service/http.service';

/** The scans aren't on the municipal server. */
const SCANS = `${environment.collection}/apiv1`;

interface GateMonth {
  /** month, "01" to "12" */
  dt: string;
  gte_id: number | string;
}

/** Loads the scans of the tags on gates. */
@Injectable({ providedIn: 'root' })
export class DUVKApiService {
  private readonly api = inject(Api);

  getMpMonthlyScan<T>({ dt, gte_id }: GateMonth, options?: ReadOptions) {
    const post = new Bare({ dt, gte_id });
    return this.api.reply<T>(`${SCANS}/mcrpktGtsMnthlyScndNtscndDtls`, { ...options, post });
  }
}
