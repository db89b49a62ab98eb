import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Session } from '@app/providers/api-service/session';
import { SvmItem } from '@app/providers/api-service/session.records';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Point } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { inline } from '@app/town/photos/photo';
import { Photos } from '@app/town/photos/photos';
import { Ward, WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { newPlaceOf } from '@app/pages/daily-work/place-states';

interface FoundAddress {
  at?: Point;
  ward?: Ward;
  svm?: SvmItem;
}

/** The ward to send if the real one is unknown. */
const NO_WARD = { wrd_id: '1', wrd_nm: 'W1' };

/** Adds a place of work at the user's location. */
@Component({
  selector: 'app-add-place',
  imports: [BLOCKS, HomeButtonComponent, PhotoFieldComponent, WardSvmComponent],
  templateUrl: './add-place.page.html',
  styleUrl: './add-place.page.css',
})
export default class AddPlacePage {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  protected readonly dashboard = '/app/tabs/tickets';
  private readonly opened = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/CreateTask'>();
  protected readonly category = computed(() => this.opened()?.fnce_ctgry);

  protected readonly name = signal('');
  protected readonly photos = new Photos({ limit: 3, inline: true });
  protected readonly here = new FormLocation(() => this.category() && 'once');
  protected readonly at = this.here.at;
  private readonly found = new Loadable<FoundAddress>({});
  private lookup?: { at: Point | undefined; over: Promise<void> };
  private readonly area = computed((): FoundAddress => {
    const found = this.found.value();
    return found.at === this.at() ? found : {};
  });

  /** The user's secretariat. New places are added to it, even if they lie in another. */
  private readonly svm = computed(() => {
    const own = this.session.workplace();
    return Number(own?.svm_id) ? own : undefined;
  });
  protected readonly wardSvm = this.svm() ? undefined : new WardSvm(this.area);
  private readonly choice = viewChild(WardSvmComponent);
  private readonly ward = computed(() => (this.wardSvm ? this.wardSvm.ward() : this.area().ward));

  protected readonly draftForm = new DraftForm(
    () => `new place ${this.category()?.fnce_ctgry_id}`,
    {
      lctn: this.name,
      photos: this.photos,
      here: this.here,
      ...(this.wardSvm && { wardSvm: this.wardSvm }),
    },
    {
      arrivalCheck: (checks) => checks.forNew(() => newPlaceOf(this.category()!.fnce_ctgry_id)),
    },
  );

  protected readonly about = computed((): LabelRow[] => {
    const ward = this.ward();
    const category: LabelRow = ['Category', this.category()?.optn_nm ?? this.category()?.fnce_ctgry_nm];
    if (this.wardSvm) return [category];
    return [
      ...(ward ? [['Ward', ward.wrd_nm] as const] : []),
      ['Sachivalayam', this.svm()?.svm_nm],
      category,
    ];
  });

  constructor() {
    effect(() => {
      this.at();
      untracked(() => this.getwardbyloc());
    });
  }

  protected async submit() {
    if (!this.name()) return this.messages.toast('Please Enter Location Name', 3000);
    const photos = await this.photos.readyToSend();
    if (!photos) return this.here.stay();
    if (!photos.length) return this.messages.toast('Please upload images', 3000);
    if (!this.at()) await this.here.takeAnew();
    const at = this.at() ? await this.here.readyToSend() : {};
    if (!at) return;
    if (!this.ward()) await this.overlay.showDuring(() => this.getwardbyloc());
    if (this.wardSvm && !(await this.wardSvm.readyToSend(this.draftForm))) return;
    if (this.choice()?.complete() === false) return;
    if (!this.ward() && !this.found.answered() && !(await this.sendsWithoutWard())) return;

    const { svm_id, svm_nm } = this.wardSvm?.svm() ?? this.svm()!;
    const { fnce_ctgry_id, fnce_ctgry_nm, optn_nm } = this.category()!;
    const { wrd_id, wrd_nm } = this.ward() ?? NO_WARD;
    const place = {
      wrd_id,
      svm_id,
      fnce_ctgry_id,
      wrd_nm,
      svm_nm,
      fnce_ctgry_nm: fnce_ctgry_nm ?? optn_nm,
      fnce_nm: this.name(),
      lat: at.lat,
      lng: at.lng,
      images: photos.map(inline),
      usr_id: this.session.user()?.usr_id,
    };
    const added = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['wf/add/blckSpts', place],
      failed: 'The location could not be added.',
    });
    if (!added) return;
    await this.messages.tell('', 'Location Added successfully', 'OK');
    await this.screens.navigateBack(this.dashboard);
  }

  /** Looks up the ward at the current location. Resolves even if none is found. */
  private getwardbyloc(): Promise<void> {
    const at = this.at();
    if (!this.lookup || this.lookup.at !== at || this.found.state() !== 'loading')
      this.lookup = { at, over: this.lookUp(at) };
    return this.lookup.over;
  }

  private async lookUp(at: Point | undefined) {
    if (!at) return;
    await this.api.load<FoundAddress, { wrd?: Ward[]; svm?: SvmItem[] }>(
      this.found,
      route`cityapp/chatbot/${at.lat}/${at.lng}/sachivalayam`,
      {
        convert: (areas) => ({ at, ward: areas?.wrd?.[0], svm: areas?.svm?.[0] }),
        failed: 'Failed to fetch location by ward. Please contact the administrator.',
        quiet: true,
      },
    );
  }

  private sendsWithoutWard() {
    const why = this.at() ? 'The ward could not be looked up.' : 'Your location is not known.';
    return this.messages.confirm('Ward not known', why, 'Add anyway');
  }
}
