import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { NetworkCheckService } from '@app/providers/network-check.service';

interface CaptchaRecord {
  cptch_id: number;
  /** address of the picture; some replies call it `data` */
  cptch_img_src_tx?: string;
  data?: string;
}

export class Captcha {
  private readonly api = inject(Api);
  private readonly record = new Loadable<CaptchaRecord | null>(null);

  constructor(private readonly rte: string) {
    this.reload();
    inject(NetworkCheckService)
      .networkStatus.pipe(
        filter((isBack) => isBack && !this.pictureUrl()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.reload());
  }

  id() {
    return this.record.value()?.cptch_id ?? null;
  }

  pictureUrl() {
    const record = this.record.value();
    return record?.cptch_img_src_tx ?? record?.data;
  }

  reload() {
    this.record.clear();
    return this.api.load(this.record, this.rte, { quiet: true });
  }
}
