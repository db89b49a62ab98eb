import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import personCircle from '@icons/person-circle.svg';
import { Api } from '@app/providers/api-service/api';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { EditProfileComponent } from './edit-profile.component';
import { UserProfileRow } from './profile.records';

addIcons({ personCircle });

@Component({
  selector: 'app-profile',
  imports: [UI_COMPONENTS],
  templateUrl: './profile.component.html',
  styleUrl: './profile.component.css',
})
export default class ProfileComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);

  protected readonly profile = new Loadable<UserProfileRow | undefined>(undefined);
  protected readonly name = computed(() => {
    const row = this.profile.value();
    const { fst_nm } = (row?.isNew ? undefined : row) ?? this.session.user() ?? {};
    return fst_nm || 'Sanitation & Environment Secretary';
  });
  protected readonly workplaceRows = computed<LabelRow[]>(() => [
    ['Assigned ULB', this.session.workplace()?.ulb_nm || '--'],
    ['Assigned Ward Secretary', this.session.workplace()?.svm_nm || '--'],
  ]);
  protected readonly contactRows = computed<LabelRow[]>(() => [
    ['Phone Number', this.profile.value()?.mble_ph || '--'],
    ['Email', this.profile.value()?.eml_tx || '--'],
  ]);

  protected async openmodel() {
    const profile = this.profile.value()!;
    const saved: Partial<UserProfileRow> | undefined = await this.modals.open(EditProfileComponent, {
      profile,
    });
    this.profile.value.set({ ...profile, ...saved });
    await this.load();
  }

  protected load() {
    return this.api.load(this.profile, 'admin/web/user/profile', {
      convert: (rows: UserProfileRow[] | null) =>
        rows?.at(0) ?? this.profile.value() ?? { usr_id: this.session.user()?.usr_id, isNew: true as const },
      acceptsAnyStatus: true,
    });
  }
}
