import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { route } from '@app/providers/api-service/route';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { pointOf } from '@app/providers/point';
import { Screens } from '@app/providers/screens';
import { Whereabouts } from '@app/providers/whereabouts';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { Choices, Field, Values } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { Assessment } from './assessments.records';
import {
  FormFields,
  NO_OWNER,
  OwnerTyped,
  Typed,
  addition,
  changesOf,
  followed,
  merged,
  recognised,
  typedOf,
} from './changes';
import { OwnersComponent } from './owners.component';

const FIELDS: readonly Field[] = [
  { key: 'asmnt_nu', label: 'Assessment Number' },
  { key: 'asmnt_usg_id', label: 'Usage Type', kind: 'choice', required: 'Usage type is required' },
  { key: 'asmnt_wrd_id', label: 'Ward', kind: 'choice', required: 'Ward is required' },
  { key: 'asmnt_blck_id', label: 'Block', kind: 'choice', required: 'Block is required' },
  { key: 'asmnt_lclty_id', label: 'Locality', kind: 'choice', required: 'Locality is required' },
  { key: 'asmnt_admn_wrd_id', label: 'Admin Ward', kind: 'choice', required: 'Admin Ward is required' },
  { key: 'adrs_txt', label: 'Address', kind: 'lines', required: 'Address is required' },
  { key: 'hs_nu', label: 'House Number', required: 'House number is required' },
  { key: 'flr_ct', label: 'Floor Count', kind: 'count', required: 'Floor count is required' },
  { key: 'site_extnt_ct', label: 'Site Extent (sq.m)', kind: 'number', required: 'Site extent is required' },
  { key: 'plnth_ara_ct', label: 'Plinth Area (sq.m)', kind: 'number', required: 'Plinth area is required' },
];

const readLists = (data: FormFields[keyof FormFields][] | null): FormFields | null => {
  if (!Array.isArray(data) || data.length < 5) return null;
  const [usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst] = data.map((list) => list ?? []);
  return { usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst };
};

/** Adds a property, or changes one: then only what differs is sent. */

const NO_PLACE = 'Nothing was saved: a new property needs its place. Allow the position, then save.';
@Component({
  selector: 'app-add-assessment',
  imports: [
    EmptyStateComponent,
    FieldsComponent,
    IonButton,
    IonFooter,
    LoadStateComponent,
    OwnersComponent,
    PageComponent,
    PhotoFieldComponent,
  ],
  template: `
    <app-page
      [heading]="id() ? 'Edit Assessment' : 'Add Assessment'"
      [subheading]="id() ? 'Update property assessment details' : 'Create new property assessment'"
      [fallback]="back()"
      [entry]="entry"
      (entered)="load()"
    >
      <app-load-state [of]="lists" empty="Invalid form fields data structure">
        <ion-button ifEmpty (click)="load()">Retry</ion-button>
        @if (lists.value()?.usage?.length === 0) {
          <app-empty-state text="Form fields data is empty or not properly loaded. Please retry.">
            <ion-button (click)="load()">Reload Data</ion-button>
          </app-empty-state>
        }
        <app-load-state [of]="assessment" empty="This property is not on record.">
          @if (assessment.value()) {
            <app-fields
              [of]="fields"
              [choices]="choices()"
              [stored]="before().record"
              [values]="record()"
              (valuesChange)="take($event)"
            />
            <h2 class="app-heading">Property Images</h2>
            <app-photo-field [of]="photos" />
            <h2 class="app-heading">Owners</h2>
            <app-owners [stored]="!!id()" [(owners)]="owners" />
          }
        </app-load-state>
      </app-load-state>
      @if (lists.value() && assessment.value()) {
        <ion-footer>
          @if (id() && !changes()) {
            <p>No changes detected</p>
          }
          <ion-button class="app-next" expand="block" (click)="save()">
            {{ id() ? 'Update Assessment' : 'Save Assessment' }}
          </ion-button>
        </ion-footer>
      }
    </app-page>
  `,
  styles: `
    ion-footer p {
      text-align: center;
      color: var(--app-ink-soft);
    }
  `,
})
export class AddAssessmentComponent {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);

  /** From the address; a new one has none. */
  readonly id = input<string>();
  protected readonly back = computed(() =>
    this.id() ? route`/assessments/details/${this.id()}` : '/assessments',
  );

  protected readonly lists = new Loaded<FormFields | null>(null);
  protected readonly assessment = new Loaded<Assessment | null>(null);
  protected readonly before = computed(() => typedOf(this.assessment.value() ?? {}));

  protected readonly record = signal<Values>({});
  protected readonly owners = signal<readonly OwnerTyped[]>([NO_OWNER]);
  /** Photos of the record that the user has taken out. */
  private readonly removed = signal<readonly string[]>([]);
  protected readonly photos = new Photos({
    drop: async (url) => {
      this.removed.update((all) => [...all, url]);
      return true;
    },
  });
  /** A property on record keeps its own place. */
  private readonly position = new Whereabouts(() =>
    !this.id() || (this.assessment.value() && !pointOf(this.assessment.value())) ? 'once' : undefined,
  );
  protected readonly entry = new Entry(() => `assessment ${this.id() ?? 'new'}`, {
    record: this.record,
    owners: this.owners,
    removed: this.removed,
    photos: this.photos,
    position: this.position,
  });

  /** What was sent last, by its keys. */
  private tried: string[] = [];
  protected readonly fields = FIELDS;
  protected readonly choices = computed((): Choices => {
    const lists = this.lists.value();
    if (!lists) return {};
    const options = (list: keyof FormFields, id: string, name: string) =>
      lists[list].map((it) => ({ id: `${it[id]}`, name: `${it[name]}` }));
    return {
      asmnt_usg_id: options('usage', 'asmnt_usg_id', 'asmnt_usg_nm'),
      asmnt_wrd_id: options('wrd_lst', 'wrd_id', 'wrd_nm'),
      asmnt_blck_id: options('blck_lst', 'blck_id', 'blck_nm'),
      asmnt_lclty_id: options('lclty_lst', 'lclty_id', 'lclty_nm'),
      asmnt_admn_wrd_id: options('admn_wrd_lst', 'wrd_id', 'wrd_nm'),
    };
  });
  private readonly typed = computed((): Typed => ({
    record: this.record(),
    owners: this.owners(),
    photos: this.photos.all().map((photo) => photo.data().url ?? photo.data().image),
  }));
  protected readonly changes = computed(() => {
    const lists = this.lists.value();
    return lists && changesOf(this.before(), this.typed(), lists);
  });
  private readonly form = viewChild.required(FieldsComponent);
  private readonly ownersForm = viewChild.required(OwnersComponent);

  protected async load() {
    this.ask.load(this.lists, 'assessments/formfields', {
      as: readLists,
      failed: 'Failed to connect to server',
      unexplained: 'Failed to load form fields',
    });
    const id = this.id();
    if (!id) return this.assessment.take({});
    const was = this.assessment.value() && this.before().owners;
    const loaded = this.ask.load<Assessment | null, Assessment | Assessment[]>(
      this.assessment,
      route`assessments/details/${id}`,
      {
        as: (data) => [data].flat()[0] ?? null,
        failed: 'An error occurred while loading assessment details',
        unexplained: 'Failed to load assessment details',
      },
    );
    // They fail together, and are tried again together.
    this.lists.again = this.assessment.again = () => this.load();
    await loaded;
    const { record, owners, photos } = this.before();
    if (was) this.owners.update((mine) => merged(mine, was, owners));
    this.entry.fill({ record, owners });
    this.photos.start(photos.filter((url) => !this.removed().includes(url)).map((url) => ({ url })));
  }

  protected take(values: Values) {
    this.record.update((before) => followed(before, values, this.lists.value()!));
  }

  protected async save() {
    if (!(await this.photos.settled())) return this.position.stay();
    // The last to be asked goes to what is missing there.
    const isOwned = this.ownersForm().complete();
    if (!this.form().complete() || !isOwned) {
      return this.messages.toast('Please fill all required fields correctly', 3000);
    }
    const id = this.id();
    const isUnsure = this.entry.unsure();
    const { owners, attachments } = this.changes() ?? {};
    // Owners and photos are sent whole, with those that colleagues have added meanwhile.
    if (id && (isUnsure || owners || attachments) && !(await this.cover.over(() => this.compared()))) {
      return this.messages.toast('Failed to update assessment', 3000);
    }
    if (id && !this.changes()) {
      return isUnsure ? this.leave() : this.messages.toast('No changes to update', 3000);
    }
    const at = await (id ? this.position.settled() : this.position.required(NO_PLACE));
    if (!at) return;
    if (at.lat && at.lng) this.record.update((record) => ({ ...record, lat: `${at.lat}`, lng: `${at.lng}` }));
    const body = id ? { asmnt_id: id, ...this.changes() } : addition(this.typed(), this.lists.value()!);
    this.tried = Object.keys(body);
    const saved = await this.ask.send(
      id ? route`assessments/update/${id}` : 'assessments/addassessment',
      body,
      {
        from: this.entry,
        failed: `Failed to ${id ? 'update' : 'save'} assessment`,
      },
    );
    if (saved) await this.leave();
  }

  /** Whether it is known what is on record by now, also of what was sent without a reply. */
  private async compared(): Promise<boolean> {
    const [record, owners] = [this.record(), this.owners()];
    await this.load();
    if (this.assessment.state() === 'failed') return false;
    if (!this.entry.unsure()) return true;
    // What was set back since looks untouched, and is meant all the same.
    const meant = this.tried.filter((key) => key in record).map((key) => [key, record[key]]);
    this.record.update((now) => ({ ...now, ...Object.fromEntries(meant) }));
    if (this.tried.includes('owners')) this.owners.set(recognised(owners, this.before().owners));
    this.entry.answered();
    return true;
  }

  private async leave() {
    this.entry.close();
    const done = this.id() ? 'updated' : 'added';
    await this.messages.tell('Success', `Assessment has been ${done} successfully`, 'OK');
    await this.screens.navigateBack(this.back());
  }
}
