import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { FormField, FormRoot, form, pattern, submit, validate } from '@angular/forms/signals';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { MAX_PASSWORD_LENGTH } from '@app/ui/password-pair/password-pair.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { EMAIL_PATTERN, PHONE_PATTERN } from '@app/ui/text-field/normalise-input';
import { UserProfileRow } from './profile.records';

const PROFILE_ROUTE = 'admin/web/user/profile';
const FIELD_LABELS = { name: 'Name', phone: 'Phone Number', email: 'Email' };
type ProfileValues = typeof FIELD_LABELS;
const profileValuesOf = ({ fst_nm, mble_ph, eml_tx }: UserProfileRow): ProfileValues => ({
  name: fst_nm ?? '',
  phone: String(mble_ph ?? ''),
  email: String(eml_tx ?? ''),
});

/**
 * A modal to change the user's profile or password. It keeps a draft: the phone may close the app while the user looks
 * for the one-time code that a new phone number needs. See docs/sending.md.
 */
@Component({
  selector: 'app-edit-profile',
  imports: [UI_COMPONENTS, FormField, FormRoot],
  templateUrl: './edit-profile.component.html',
})
export class EditProfileComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  readonly profile = input.required<UserProfileRow>();

  private readonly values = linkedSignal(() => profileValuesOf(this.profile()));
  private readonly sharedProfile: SharedRecord<UserProfileRow> = {
    seenVersion: () => this.profile(),
    // If the server sends no profile, assume that nothing has changed.
    reread: async (reader) => {
      const row = await reader.row<UserProfileRow>(PROFILE_ROUTE, () => true);
      return row === null ? this.profile() : row;
    },
    values: profileValuesOf,
    describe: (keys, values) =>
      keys
        .map((key) => `${FIELD_LABELS[key as keyof ProfileValues]}: ${(values[key] as string) || '–'}`)
        .join(', '),
  };
  protected readonly draftForm = new DraftForm(
    () => 'profile',
    { fields: this.values },
    { draftOwner: 'user', sharedRecord: () => this.sharedProfile },
  );
  protected readonly form = form(
    this.values,
    (field) => {
      // Stored values are never reported as invalid, even if they are malformed.
      validate(field.phone, ({ value }) =>
        this.isPhoneVerified() || PHONE_PATTERN[0].test(value())
          ? undefined
          : { kind: 'pattern', ...PHONE_PATTERN[1] },
      );
      const isStored = () => this.values().email === profileValuesOf(this.profile()).email;
      pattern(field.email, () => (isStored() ? undefined : EMAIL_PATTERN[0]), EMAIL_PATTERN[1]);
      const isNameless = () => !this.profile().isNew && !profileValuesOf(this.profile()).name.trim();
      validate(field.name, ({ value }) =>
        value().trim() || isNameless() ? undefined : { kind: 'required', message: 'Please enter the name' },
      );
    },
    {
      submission: { action: () => this.submit(), ignoreValidators: 'all' },
    },
  );

  protected readonly phone = computed(() => this.values().phone.trim());
  /** The code sent to this phone number, and whether the user has entered it correctly (`isVerified`). */
  protected readonly sentCode = linkedSignal<string, { otpID: unknown; isVerified?: true } | undefined>({
    source: this.phone,
    computation: () => undefined,
  });
  protected readonly isPhoneVerified = computed(
    () =>
      !!this.sentCode()?.isVerified ||
      // An unchanged number needs no one-time code.
      (!this.profile().isNew && this.phone() === profileValuesOf(this.profile()).phone.trim()),
  );
  protected readonly otpValue = linkedSignal({ source: this.phone, computation: () => '' });

  protected readonly showChangePassword = signal(false);
  protected readonly currentPassword = signal('');
  protected readonly newPassword = signal('');
  protected readonly confirmPassword = signal('');
  protected readonly canSubmit = computed(
    () =>
      this.isPhoneVerified() &&
      (!this.showChangePassword() ||
        (!!this.currentPassword() &&
          !!this.newPassword() &&
          this.newPassword().length <= MAX_PASSWORD_LENGTH &&
          this.newPassword() === this.confirmPassword())),
  );

  protected Generateotp() {
    return submit(this.form.phone, () => this.sendCode());
  }

  private async sendCode() {
    const post = { phonenumber: this.phone() };
    const sent = await this.api.get<{ otpID: unknown }>('auth2/ss/app/otp', {
      post,
      quiet: true,
      overlay: true,
    });
    this.otpValue.set('');
    this.sentCode.set(sent || undefined);
    this.notify(
      sent ? 'OTP has been sent to your phone number' : 'Failed to generate OTP. Please try again.',
    );
  }

  protected async verifyOTP() {
    const { otpID } = this.sentCode()!;
    const post = { phonenumber: this.phone(), otp: this.otpValue(), otpID };
    const reply = await this.api.getReply('open/verify-otp', { post, overlay: true });
    if (reply?.status === 200 && reply.data) {
      this.sentCode.set({ otpID, isVerified: true });
      this.notify('Phone number verified successfully');
    } else {
      this.otpValue.set('');
      this.notify(`${reply ? 'Invalid OTP.' : 'Failed to verify OTP.'} Please try again.`);
    }
  }

  protected toggleChangePassword() {
    this.showChangePassword.update((shown) => !shown);
    for (const field of [this.currentPassword, this.newPassword, this.confirmPassword]) field.set('');
  }

  private submit(): Promise<void> {
    return this.showChangePassword() ? this.changePassword() : this.saveProfile();
  }

  private async changePassword() {
    const body = {
      current_password: this.currentPassword(),
      new_password: this.newPassword(),
      usr_id: this.profile().usr_id,
    };
    const changed = await this.records.send('admin/app/user/change-password', body, {
      sender: this,
      failed: 'Failed to update password.',
      unconfirmedAdvice: 'But it may have been changed: try to log in with it.',
      done: 'Password successfully updated.',
    });
    if (!changed) return;
    // Keep the form open if the user has also changed something else, such as the name.
    if (this.draftForm.hasUnsavedChanges()) this.toggleChangePassword();
    else await this.modals.close();
  }

  private async saveProfile(): Promise<void> {
    const wrong = this.form().errorSummary().at(0);
    if (wrong) return wrong.fieldTree().focusBoundControl();
    let values = this.values();
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedProfile,
      newValues: values,
      request: (_, agreed) => {
        values = agreed as ProfileValues;
        const { name, phone, email } = values;
        const body = { usrnm: name, mble_ph: phone, usr_id: this.profile().usr_id };
        // Without `eml_tx`, the server deletes the e-mail address.
        return ['admin/app/user/profile', { ...body, ...(!!email.trim() && { eml_tx: email }) }];
      },
      onKeepTheirs: () => this.modals.close(),
      requiredReplyData: true,
      done: 'Profile Successfully Updated.',
      failed: 'The profile could not be updated.',
    });
    if (!saved) return;
    const row: Partial<UserProfileRow> = { fst_nm: values.name, mble_ph: values.phone, eml_tx: values.email };
    const record = this.session.account();
    if (record)
      this.session.storeRecord('UsrDtls', { ...record, user: { ...record.user, fst_nm: values.name } });
    await this.modals.close(row);
  }

  private notify(text: string) {
    this.messages.showAlert('Notification', text, 'OK');
  }
}
