import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Api, ReadOptions } from '@app/providers/api-service/api';
import { UnwrappedBody } from '@app/providers/api-service/http.service';

/** The scans aren't on the municipal server. */
const SCANS_URL = `${environment.collection}/apiv1`;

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
    const post = new UnwrappedBody({ dt, gte_id });
    return this.api.getReply<T>(`${SCANS_URL}/mcrpktGtsMnthlyScndNtscndDtls`, { ...options, post });
  }
}
