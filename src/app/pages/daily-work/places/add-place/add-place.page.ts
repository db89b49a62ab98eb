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
import { toInlineFile } from '@app/town/photos/photo';
import { Photos } from '@app/town/photos/photos';
import { Ward, WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { placeListOf } from '@app/pages/daily-work/place-states';

interface AreaAtLocation {
  location?: Point;
  ward?: Ward;
  svm?: SvmItem;
}

/** The ward to send if the real one is unknown. */
const DEFAULT_WARD = { wrd_id: '1', wrd_nm: 'W1' };

/** Adds a place of work at the user's location. */
@Component({
  selector: 'app-add-place',
  imports: [UI_COMPONENTS, HomeButtonComponent, PhotoFieldComponent, WardSvmComponent],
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
  private readonly openedRecord = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/CreateTask'>();
  protected readonly category = computed(() => this.openedRecord()?.fnce_ctgry);

  protected readonly name = signal('');
  protected readonly photos = new Photos({ limit: 3, sendsPhotosInline: true });
  protected readonly formLocation = new FormLocation(() => this.category() && 'once');
  protected readonly location = this.formLocation.location;
  private readonly loadedArea = new Loadable<AreaAtLocation>({});
  private pendingLookup?: { location: Point | undefined; promise: Promise<void> };
  private readonly area = computed((): AreaAtLocation => {
    const loadedArea = this.loadedArea.value();
    return loadedArea.location === this.location() ? loadedArea : {};
  });

  /** The user's secretariat. New places are added to it, even if they lie in another. */
  private readonly ownSvm = computed(() => {
    const workplace = this.session.workplace();
    return Number(workplace?.svm_id) ? workplace : undefined;
  });
  protected readonly wardSvm = this.ownSvm() ? undefined : new WardSvm(this.area);
  private readonly wardSvmField = viewChild(WardSvmComponent);
  private readonly ward = computed(() => (this.wardSvm ? this.wardSvm.ward() : this.area().ward));

  protected readonly draftForm = new DraftForm(
    () => `new place ${this.category()?.fnce_ctgry_id}`,
    {
      lctn: this.name,
      photos: this.photos,
      here: this.formLocation,
      ...(this.wardSvm && { wardSvm: this.wardSvm }),
    },
    {
      arrivalCheck: (checks) => checks.forNewRecord(() => placeListOf(this.category()!.fnce_ctgry_id)),
    },
  );

  protected readonly detailRows = computed((): LabelRow[] => {
    const ward = this.ward();
    const category: LabelRow = ['Category', this.category()?.optn_nm ?? this.category()?.fnce_ctgry_nm];
    if (this.wardSvm) return [category];
    return [
      ...(ward ? [['Ward', ward.wrd_nm] as const] : []),
      ['Sachivalayam', this.ownSvm()?.svm_nm],
      category,
    ];
  });

  constructor() {
    effect(() => {
      this.location();
      untracked(() => this.getwardbyloc());
    });
  }

  protected async submit() {
    if (!this.name()) return this.messages.toast('Please Enter Location Name', 3000);
    const photos = await this.photos.prepareToSend();
    if (!photos) return this.formLocation.keepLocation();
    if (!photos.length) return this.messages.toast('Please upload images', 3000);
    if (!this.location()) await this.formLocation.setToUserLocation();
    const location = this.location() ? await this.formLocation.prepareToSend() : {};
    if (!location) return;
    if (!this.ward()) await this.overlay.showDuring(() => this.getwardbyloc());
    if (this.wardSvm && !(await this.wardSvm.prepareToSend(this.draftForm))) return;
    if (this.wardSvmField()?.complete() === false) return;
    if (!this.ward() && !this.loadedArea.hasReply() && !(await this.confirmWithoutWard())) return;

    const { svm_id, svm_nm } = this.wardSvm?.svm() ?? this.ownSvm()!;
    const { fnce_ctgry_id, fnce_ctgry_nm, optn_nm } = this.category()!;
    const { wrd_id, wrd_nm } = this.ward() ?? DEFAULT_WARD;
    const place = {
      wrd_id,
      svm_id,
      fnce_ctgry_id,
      wrd_nm,
      svm_nm,
      fnce_ctgry_nm: fnce_ctgry_nm ?? optn_nm,
      fnce_nm: this.name(),
      lat: location.lat,
      lng: location.lng,
      images: photos.map(toInlineFile),
      usr_id: this.session.user()?.usr_id,
    };
    const added = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['wf/add/blckSpts', place],
      failed: 'The location could not be added.',
    });
    if (!added) return;
    await this.messages.showAlert('', 'Location Added successfully', 'OK');
    await this.screens.navigateBack(this.dashboard);
  }

  /** Looks up the ward at the current location. Resolves even if none is found. */
  private getwardbyloc(): Promise<void> {
    const location = this.location();
    if (
      !this.pendingLookup ||
      this.pendingLookup.location !== location ||
      this.loadedArea.state() !== 'loading'
    )
      this.pendingLookup = { location, promise: this.loadArea(location) };
    return this.pendingLookup.promise;
  }

  private async loadArea(location: Point | undefined) {
    if (!location) return;
    await this.api.load<AreaAtLocation, { wrd?: Ward[]; svm?: SvmItem[] }>(
      this.loadedArea,
      route`cityapp/chatbot/${location.lat}/${location.lng}/sachivalayam`,
      {
        convert: (areas) => ({ location, ward: areas?.wrd?.[0], svm: areas?.svm?.[0] }),
        failed: 'Failed to fetch location by ward. Please contact the administrator.',
        quiet: true,
      },
    );
  }

  private confirmWithoutWard() {
    const why = this.location() ? 'The ward could not be looked up.' : 'Your location is not known.';
    return this.messages.confirm('Ward not known', why, 'Add anyway');
  }
}
