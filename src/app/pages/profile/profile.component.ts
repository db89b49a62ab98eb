import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { personCircle } from 'ionicons/icons';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';
import { Messages } from '../../providers/api-service/messages';
import { Session } from '../../providers/api-service/session';
import { LabelRow, LabelRowsComponent } from '../../ui/label-rows/label-rows.component';
import { PasswordPairComponent } from '../../ui/password-pair/password-pair.component';
import { SheetComponent } from '../../ui/sheet/sheet.component';
import { TextFieldComponent } from '../../ui/text-field/text-field.component';
import { UserProfileRow } from './profile.records';

addIcons({ personCircle });

/** Who is logged in. A new phone number counts once the code sent to it has come back. */
@Component({
  selector: 'app-profile',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenuButton,
    IonTitle,
    IonToolbar,
    LabelRowsComponent,
    PasswordPairComponent,
    SheetComponent,
    TextFieldComponent,
  ],
  templateUrl: './profile.component.html',
  styleUrl: './profile.component.css',
})
export class ProfileComponent {
  private readonly api = inject(ApiService);
  private readonly http = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);

  private readonly profile = signal<UserProfileRow | undefined>(undefined);
  private readonly usrdtls = computed(() => this.profile() ?? this.session.user());
  protected readonly name = computed(() => this.usrdtls()?.fst_nm || 'Sanitation & Environment Secretary');
  protected readonly rows = computed<LabelRow[]>(() => [
    ['Assigned ULB', this.session.workplace()?.ulb_nm || '--'],
    ['Assigned Ward Secretary', this.session.workplace()?.svm_nm || '--'],
    ['Phone Number', this.profile()?.mble_ph || '--'],
    ['Gmail', this.profile()?.eml_tx || '--'],
  ]);

  protected readonly editing = signal(false);
  /** What was typed since the sheet opened; the other fields follow the loaded profile. */
  private readonly typed = signal<{ name?: string; phone?: string; email?: string }>({});
  protected readonly fields = computed(() => ({
    name: this.profile()?.fst_nm ?? '',
    phone: String(this.profile()?.mble_ph ?? ''),
    email: this.profile()?.eml_tx ?? '',
    ...this.typed(),
  }));

  private readonly phone = computed(() => this.fields().phone.trim());
  private readonly confirmedPhone = signal<string | undefined>(undefined);
  protected readonly isPhoneVerified = computed(
    () =>
      (!!this.profile() && this.phone() === String(this.profile()?.mble_ph ?? '').trim()) ||
      this.phone() === this.confirmedPhone(),
  );
  /** The code sent to the number in the field; another number needs another one. */
  protected readonly sentCode = linkedSignal<string, { otpID: unknown } | undefined>({
    source: this.phone,
    computation: () => undefined,
  });
  protected readonly otpValue = linkedSignal({ source: this.phone, computation: () => '' });

  protected readonly showChangePassword = signal(false);
  protected readonly currentPassword = signal('');
  protected readonly newPassword = signal('');
  protected readonly confirmPassword = signal('');
  protected readonly ready = computed(
    () =>
      this.isPhoneVerified() &&
      (!this.showChangePassword() ||
        (!!this.currentPassword() && !!this.newPassword() && this.newPassword() === this.confirmPassword())),
  );

  ionViewWillEnter() {
    this.getusrdtls();
  }

  protected openmodel(open: boolean) {
    if (open) this.typed.set({});
    this.editing.set(open);
    this.getusrdtls();
  }

  protected type(field: 'name' | 'phone' | 'email', text: string) {
    this.typed.update((typed) => ({ ...typed, [field]: text }));
  }

  protected async Generateotp() {
    const reply = await this.ask.old(this.http.getotp<{ otpID: unknown }>({ phonenumber: this.phone() }));
    const sent = reply?.status === 200 && reply.data;
    this.sentCode.set(sent || undefined);
    this.notify(
      sent ? 'OTP has been sent to your phone number' : 'Failed to generate OTP. Please try again.',
    );
  }

  protected async verifyOTP() {
    const phonenumber = this.phone();
    const reply = await this.ask.old(
      this.api.post('open/verify-otp', {
        phonenumber,
        otp: this.otpValue(),
        otpID: this.sentCode()?.otpID,
      }),
    );
    if (reply?.status === 200 && reply.data) {
      this.confirmedPhone.set(phonenumber);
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

  protected submit() {
    return this.showChangePassword() ? this.changePassword() : this.saveProfile();
  }

  private async changePassword() {
    const failed = 'Failed to update password.';
    const reply = await this.ask.old(
      this.api.post('admin/app/user/change-password', {
        current_password: this.currentPassword(),
        new_password: this.newPassword(),
        usr_id: this.usrdtls()?.usr_id,
      }),
      { failed, once: this },
    );
    if (!reply) return;
    if (reply.status !== 200) {
      this.messages.toast(reply.message || failed, 3000);
      return;
    }
    this.messages.toast('Password successfully updated.', 3000);
    this.toggleChangePassword();
    this.openmodel(false);
  }

  private async saveProfile() {
    const { name, phone, email } = this.fields();
    const failed = 'Failed to update profile.';
    const saved = await this.ask.data(
      this.api.post('admin/app/user/profile', {
        usrnm: name,
        mble_ph: phone,
        usr_id: this.usrdtls()?.usr_id,
        ...(email.trim() && { eml_tx: email }),
      }),
      { failed, once: this },
    );
    if (saved === null) this.messages.toast(failed, 3000);
    if (!saved) return;
    this.messages.toast('Profile Successfully Updated.', 3000);
    this.openmodel(false);
    const record = this.session.record();
    if (record) {
      this.session.storeRecord('UsrDtls', { ...record, user: { ...record.user, fst_nm: name } });
    }
  }

  private async getusrdtls() {
    const reply = await this.ask.old(this.api.get<UserProfileRow[]>('admin/web/user/profile'), {
      overlay: false,
      latest: this,
    });
    if (reply?.data?.[0]) this.profile.set(reply.data[0]);
  }

  private notify(text: string) {
    this.messages.tell('Notification', text, 'OK');
  }
}
