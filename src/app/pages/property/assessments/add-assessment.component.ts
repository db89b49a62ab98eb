import {
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Looks } from '@app/providers/api-service/looks';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens/screens';
import { Whereabouts } from '@app/providers/position/whereabouts';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { Choices, Field, MOST, Values, rowsOf } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { Details, detailsOf, recordIn } from './assessments';
import { Assessment, AssessmentRow } from './assessments.records';
import { FormFields, Typed, addition, changesOf, choosable, followed, says, typedOf } from './changes';
import { isNew, keysGiven, renamed, saidOfOwners } from './owners';
import { OwnersComponent } from './owners.component';

const PLACE: readonly Field[] = [
  { key: 'asmnt_nu', label: 'Assessment Number' },
  { key: 'asmnt_usg_id', label: 'Usage Type', kind: 'choice', required: 'Usage type is required' },
  { key: 'asmnt_wrd_id', label: 'Ward', kind: 'choice', required: 'Ward is required' },
  { key: 'asmnt_blck_id', label: 'Block', kind: 'choice', required: 'Block is required' },
  { key: 'asmnt_lclty_id', label: 'Locality', kind: 'choice', required: 'Locality is required' },
  { key: 'asmnt_admn_wrd_id', label: 'Admin Ward', kind: 'choice', required: 'Admin Ward is required' },
  { key: 'adrs_txt', label: 'Address', kind: 'lines', required: 'Address is required' },
  { key: 'hs_nu', label: 'House Number', required: 'House number is required' },
  {
    key: 'flr_ct',
    label: 'Floor Count',
    kind: 'count',
    max: MOST.floors,
    required: 'Floor count is required',
  },
];
const SIZE: readonly Field[] = [
  { key: 'site_extnt_ct', label: 'Site Extent (sq.m)', kind: 'number', required: 'Site extent is required' },
  { key: 'plnth_ara_ct', label: 'Plinth Area (sq.m)', kind: 'number', required: 'Plinth area is required' },
];

const FIELDS = [...PLACE, ...SIZE];

const readLists = (data: FormFields[keyof FormFields][] | null): FormFields | null => {
  if (!Array.isArray(data) || data.length < 5) return null;
  const [usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst] = data.map((list) => list ?? []);
  return { usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst };
};

const NO_PLACE = 'Nothing was saved: a new property needs its place. Allow the position, then save.';

/** Adds a property, or changes one: then only what differs is sent. */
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
      <app-load-state [loaded]="lists" retry="Retry" empty="Invalid form fields data structure">
        <ion-button ifEmpty (click)="load()">Retry</ion-button>
        @if (lists.value()?.usage?.length === 0) {
          <app-empty-state text="Form fields data is empty or not properly loaded. Please retry.">
            <ion-button (click)="load()">Reload Data</ion-button>
          </app-empty-state>
        }
        <app-load-state [loaded]="assessment" retry="Retry" empty="This property is not on record.">
          @if (assessment.value()) {
            <app-fields
              [fields]="place"
              [choices]="choices()"
              [stored]="before().record"
              [values]="record()"
              (valuesChange)="take($event)"
            />
            <h2 class="app-heading">Property Images</h2>
            <app-photo-field [photos]="photos" />
            <app-fields
              [fields]="size"
              [stored]="before().record"
              [values]="record()"
              (valuesChange)="take($event)"
            />
            <h2 class="app-heading">Owners</h2>
            <app-owners [stored]="before().record" [record]="record()" (recordChange)="kept.set($event)" />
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
  private readonly colleagues = inject(Colleagues);
  private readonly looks = inject(Looks);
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

  protected readonly kept = signal<Values>({});
  protected readonly record = computed(() => {
    const lists = this.lists.value();
    return lists ? choosable(this.kept(), lists, this.before().record) : this.kept();
  });
  /** Photos of the record that the user has taken out. */
  private readonly removed = signal<readonly string[]>([]);
  protected readonly photos = new Photos({
    optional: () => true,
    drop: async (url) => {
      this.removed.update((all) => [...all, url]);
      return true;
    },
  });
  /** A property on record keeps its own place: who changes it may be anywhere. */
  private readonly position = new Whereabouts(() => (this.id() ? undefined : 'once'));
  protected readonly entry = new Entry(
    () => `assessment ${this.id() ?? 'new'}`,
    { record: this.kept, removed: this.removed, photos: this.photos, position: this.position },
    {
      look: () => (this.id() ? this.lookAtIt : this.lookForNew),
      record: () => (this.id() && this.assessment.value() ? this.before().record : undefined),
    },
  );
  private readonly lookForNew = this.looks.forNew<AssessmentRow>(() => ({
    rte: 'assessments/list',
    idOf: ({ asmnt_id }) => asmnt_id,
    nameOf: (row) => this.nameOf(row),
  }));
  private readonly lookAtIt = this.looks.forChange<Details>(
    () => this.details(),
    (data, { body }) => {
      const its = recordIn(data);
      return its ? says(typedOf(its), body) : undefined;
    },
  );

  protected readonly place = PLACE;
  protected readonly size = SIZE;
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
    photos: this.photos.all().map((photo) => photo.data().url ?? photo.data().image),
  }));
  protected readonly changes = computed(() => {
    const lists = this.lists.value();
    return lists && changesOf(this.before(), this.typed(), lists);
  });
  private readonly forms = viewChildren(FieldsComponent);
  private readonly ownersForm = viewChild.required(OwnersComponent);

  constructor() {
    effect(() => {
      const stored = this.before().photos.filter((url) => !this.removed().includes(url));
      untracked(() => this.photos.start(stored.map((url) => ({ url }))));
    });
  }

  protected async load() {
    this.ask.load(this.lists, 'assessments/formfields', {
      as: readLists,
      failed: 'Failed to connect to server',
      saysWhy: true,
      unexplained: 'Failed to load form fields',
    });
    const id = this.id();
    if (!id) return this.assessment.take({});
    const loaded = this.ask.load<Assessment | null, Details>(this.assessment, this.details(), {
      as: recordIn,
      failed: 'An error occurred while loading assessment details',
      unexplained: 'Failed to load assessment details',
    });
    // The lists fail together, and are tried again together.
    this.lists.again = this.assessment.again = () => this.load();
    await loaded;
    this.entry.fill({ record: this.before().record });
  }

  private details() {
    return detailsOf(this.id()!);
  }

  /** A new one may have no number yet: then its owner tells which it is. */
  private async nameOf({ asmnt_id, asmnt_nu, asmnt_usg_nm }: AssessmentRow) {
    const data = await this.ask.get<Details>(detailsOf(asmnt_id!), { quiet: true });
    const owners = recordIn(data ?? null)?.owners?.map(({ ownr_nm }) => ownr_nm) ?? [];
    return [asmnt_nu, ...owners, asmnt_usg_nm].filter(Boolean).join(', ') || `${asmnt_id}`;
  }

  protected take(values: Values) {
    this.kept.set(followed(this.record(), values, this.lists.value()!));
  }

  protected async save() {
    if (!(await this.photos.settled())) return this.position.stay();
    // The last to be asked goes to what is missing there.
    const parts = [this.ownersForm(), ...this.forms().toReversed()];
    if (parts.filter((part) => !part.complete()).length) {
      return this.messages.toast('Please fill all required fields correctly', 3000);
    }
    const id = this.id();
    const body = await (id ? this.update() : this.addition());
    if (!body) return;
    const rte = id ? route`assessments/update/${id}` : 'assessments/addassessment';
    const sent = await this.ask.send(rte, body, {
      from: this.entry,
      doing: `${id ? 'Updating' : 'Saving'} assessment...`,
      failed: `Error ${id ? 'updating' : 'saving'} assessment: Unknown error`,
      unexplained: `Failed to ${id ? 'update' : 'save'} assessment`,
    });
    if (!sent) return;
    await this.messages.tell('Success', `Assessment has been ${id ? 'updated' : 'added'} successfully`, 'OK');
    await this.screens.navigateBack(this.back());
  }

  private async addition() {
    const at = await this.position.required(NO_PLACE);
    if (!at) return undefined;
    const { record, photos } = this.typed();
    const placed = { ...record, lat: at.lat, lng: at.lng };
    return addition({ record: placed, photos }, this.lists.value()!);
  }

  /** What the user has changed, over the property as it is now. Undefined when nothing is to be sent. */
  private async update() {
    const doubt = this.entry.doubt();
    if (!this.changes() && !doubt) return this.messages.toast('No changes to update', 3000);
    const now = await this.colleagues.now(async () => {
      const data = await this.ask.get<Details>(this.details(), { quiet: true });
      const its = data === undefined ? undefined : recordIn(data);
      return its && typedOf(its);
    }, this.entry);
    if (!now) return undefined;
    const sent = doubt?.typed?.record ?? {};
    const given = keysGiven(this.record(), sent, now.record);
    const cut = (record: Values) => renamed(record, given, now.record);
    const newOnes = Object.keys(sent).filter(isNew);
    const said = (keys: readonly string[], theirs: Values) => {
      const fields = FIELDS.filter(({ key }) => keys.includes(key));
      const rows = rowsOf(fields, theirs, this.choices()).map(
        ([label, value]) => `${label}: ${value || '–'}`,
      );
      return [...rows, ...saidOfOwners(keys, this.entry.seen.record(), theirs)].join(', ');
    };
    const [had, mayHave] = [this.before().photos, doubt?.photos ?? []];
    const shown = this.typed().photos;
    const removed = [...this.removed(), ...mayHave.filter((url) => !shown.includes(url))];
    const added = shown.filter((url) => !had.includes(url) && !now.photos.includes(url));
    const leave = () => this.screens.navigateBack(this.back());
    const hasPhotos = removed.length || added.length;
    const change = {
      // Who was sent and taken out since may be on record.
      entered: { ...Object.fromEntries(newOnes.map((key) => [key, null])), ...this.record() },
      cut,
      said,
      from: this.entry,
      leave: hasPhotos ? undefined : leave,
    };
    const record = await this.colleagues.agreed(change, now.record);
    if (!record) return undefined;
    const photos = [...now.photos.filter((url) => !removed.includes(url)), ...added];
    const body = changesOf(now, { record, photos }, this.lists.value()!);
    if (!body && !doubt) return this.messages.toast('No changes to update', 3000);
    return { asmnt_id: this.id(), ...body };
  }
}
