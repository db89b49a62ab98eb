import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';

const FAILED = 'PLease cheack internet connection / Try again later  ';

@Injectable({ providedIn: 'root' })
export class OneTimeCode {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);

  /** Requests a code for this number, and shows whether that worked. Returns the code's id. */
  async send(phonenumber: number | string | null): Promise<string | undefined> {
    const options = {
      post: { phonenumber },
      failed: FAILED,
      refusedWithoutReason: FAILED,
      ms: 5000,
      overlay: true,
    };
    const code = await this.api.get<{ otpID: string }>('auth2/ss/app/otp', options);
    const tell = (text: string, outcome: 'success' | 'failure') =>
      this.messages.toast(text, 5000, { dismiss: true, outcome });
    if (code) tell('OTP has been sent to mobile number ', 'success');
    else if (code === null) tell(FAILED, 'failure');
    return code?.otpID;
  }
}
