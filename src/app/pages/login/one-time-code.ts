import { Injectable, inject } from '@angular/core';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';

const FAILED = 'PLease cheack internet connection / Try again later  ';

/** Has a code sent to a mobile number, and tells the user so. */
@Injectable({ providedIn: 'root' })
export class OneTimeCode {
  private readonly http = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly api = inject(ApiService);

  /** The id of the code sent; undefined when none was. */
  async send(phonenumber: number | string): Promise<string | undefined> {
    const data = await this.ask.data(this.http.getotp<{ otpID: string }>({ phonenumber }), {
      failed: FAILED,
      refused: FAILED,
      ms: 5000,
      dismiss: true,
    });
    if (data === undefined) return undefined;
    this.api.showToast(data ? 'OTP has been sent to mobile number ' : FAILED, 5000);
    return data?.otpID;
  }
}
