import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';

const FAILED_MESSAGE = 'PLease cheack internet connection / Try again later  ';

@Injectable({ providedIn: 'root' })
export class OneTimeCode {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);

  /** Requests a code for this number, and shows whether that worked. Returns the code's id. */
  async send(phonenumber: number | string | null): Promise<string | undefined> {
    const options = {
      post: { phonenumber },
      failed: FAILED_MESSAGE,
      refusalText: FAILED_MESSAGE,
      messageMs: 5000,
      overlay: true,
    };
    const code = await this.api.get<{ otpID: string }>('auth2/ss/app/otp', options);
    const showToast = (text: string, outcome: 'success' | 'failure') =>
      this.messages.toast(text, 5000, { hasDismissButton: true, outcome });
    if (code) showToast('OTP has been sent to mobile number ', 'success');
    else if (code === null) showToast(FAILED_MESSAGE, 'failure');
    return code?.otpID;
  }
}
