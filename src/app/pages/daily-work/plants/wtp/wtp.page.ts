import {
  Component,
  Injector,
  afterNextRender,
  computed,
  inject,
  linkedSignal,
  signal,
  viewChildren,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import cameraOutline from '@icons/camera-outline.svg';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/same';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { PhotoPreviewComponent } from '@app/town/photos/photo-preview.component';
import { Photos } from '@app/town/photos/photos';
import { localDay, reverseDate } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { FieldComponent } from '@app/ui/fields/field.component';
import { Values, errorOf, numbersIn, rowsOf } from '@app/ui/fields/fields';
import { outOfRange } from '@app/pages/daily-work/fence';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { RunningTask, Runs, completing } from '@app/pages/daily-work/run';
import { readingsForm } from '@app/pages/daily-work/unsent';
import { RunOf } from '@app/pages/daily-work/work.records';
import { attached, emptyHours, filledIn, linesOf, nameOf, valuesOf } from './sheet';
import { WTPParameterGroup } from './wtp.records';

addIcons({ cameraOutline, checkmarkCircle });

/** A form for a plant's readings on one day. The server defines its fields. See `Runs` and docs/sending.md. */
@Component({
  selector: 'app-wtp',
  imports: [BLOCKS, HomeButtonComponent, PhotoPreviewComponent],
  templateUrl: './wtp.page.html',
  styleUrl: './wtp.page.css',
})
export default class WTPPage {
  private readonly api = inject(Api);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly runs = inject(Runs);
  private readonly screens = inject(Screens);

  protected readonly back = `${SANITARY}/CategoryWiseRun`;
  private readonly opened = openedRecord<RunOf>();
  protected readonly task = computed(() => this.opened()?.wf);
  private readonly openedOn = rememberedChoice(() => reverseDate(localDay()));
  protected readonly day = computed(() => this.opened()?.date ?? this.openedOn());
  private readonly draftName = computed(() => readingsForm(this.task() ?? {}, this.day()));
  private readonly run = rememberedChoice<RunningTask | undefined>(() => undefined);

  protected readonly sheet = rememberedChoice(() => new Loadable<WTPParameterGroup[]>([]));
  protected readonly groups = computed(() =>
    this.sheet()
      .value()
      .map((group, i) => ({ hours: group.hr_rge_nm, lines: linesOf(group, i) })),
  );
  /** Groups that the user has expanded (true) or collapsed (false), by index. */
  protected readonly unfolded = linkedSignal({
    source: this.draftName,
    computation: (): Readonly<Record<number, boolean>> => ({}),
  });
  /** Indexes of the groups that the user has finished with "save". */
  protected readonly saved = signal<readonly number[]>([]);

  protected readonly entered = signal<Values>({});
  protected readonly photos: Photos = new Photos({
    inline: true,
    optional: () => true,
    located: true,
    nameOf,
    fenced: () => isSet(this.task()?.fnce_rng_in),
    refuse: (here, others) => outOfRange(here, this.task()!, this.task()!) ?? this.limitText(others),
    dismiss: true,
  });
  private readonly readings: SharedRecord<WTPParameterGroup[]> = {
    seenVersion: () => (this.sheet().isKnown() ? this.sheet().value() : undefined),
    read: (reader) => this.read(reader),
    values: valuesOf,
    numericKeys: () =>
      numbersIn(this.groups().flatMap(({ lines }) => lines.flatMap(({ field }) => field ?? []))),
    describe: (keys, values) => this.describe(keys, values),
  };
  protected readonly draftForm = new DraftForm(
    this.draftName,
    { entered: this.entered, photos: this.photos, saved: this.saved },
    {
      stays: () => 'unasked',
      whose: 'user',
      shared: () => this.readings,
      describe: () => this.describe(Object.keys(this.entered()), this.entered()),
      replaced: () => this.photos.all().map((photo) => photo.data().slot!),
    },
  );
  protected readonly isBegun = computed(
    () => Object.keys(this.entered()).length > 0 || this.photos.all().length > 0,
  );
  private readonly fields = viewChildren(FieldComponent);

  protected enter(key: string, value: unknown) {
    this.entered.update((all) => ({ ...all, [key]: value }));
  }

  protected unfold(group: number, open: boolean) {
    this.unfolded.update((all) => ({ ...all, [group]: open }));
  }

  /** Marks a group as finished and collapses it. Nothing is sent yet. */
  protected save(group: number) {
    if (this.focusInvalid(group)) return;
    this.saved.update((all) => [...all.filter((it) => it !== group), group]);
    this.unfold(group, false);
  }

  protected async submit() {
    if (this.focusInvalid()) return;
    const run = this.run()!;
    const photos = await this.photos.readyToSend();
    if (!photos) return;
    // If the readings are saved, and only the task's completion got no reply, don't send them again.
    const earlier = this.draftForm.unconfirmedRequest();
    const isStored = earlier?.rte === completing(run) && this.draftForm.unconfirmed.isAsSent(earlier);
    if (!isStored && !(await this.send(run, photos))) return;
    if (!(await this.runs.complete(this.opened()!, run, this.draftForm))) return;
    this.draftForm.close();
    this.messages.toast('Task completed successfully', 3000, { dismiss: true, outcome: 'success' });
    await this.screens.navigateBack(`${SANITARY}/wflw`);
  }

  private send(run: RunningTask, photos: Parameters<typeof attached>[0]) {
    const isFenced = isSet(run.fnce_rng_in);
    const to = {
      ...this.entered(),
      ...attached(photos.map((photo) => (isFenced ? { ...photo, at: undefined } : photo))),
    };
    return this.records.change({
      sender: this.draftForm,
      record: this.readings,
      newValues: to,
      request: async (groups, agreed) => {
        const entered = Object.fromEntries(Object.keys(to).map((key) => [key, agreed[key]]));
        const sheet = filledIn(groups, entered).map((group, i) => ({
          ...group,
          wflw_rn_id: run.wflw_rn_id,
          wflw_id: run.wflw_id,
          date: reverseDate(this.day()),
          isExpanded: this.unfolded()[i] ?? group.isExpanded,
          saved: this.saved().includes(i) || group.saved,
        }));
        return (await this.maySend(emptyHours(sheet))) ? ['wf/wtp/submit', sheet] : undefined;
      },
      // If the user prefers a colleague's readings, show them.
      onKeepTheirs: () => {
        this.draftForm.reset();
        return this.load();
      },
      keepsFormOpen: true,
      failed: 'The readings could not be sent.',
    });
  }

  private async maySend(empty: readonly string[]) {
    const gaps = `Nothing is entered for ${empty.join(', ')}. After this, the day is closed.`;
    return !empty.length || (await this.messages.confirm('Some hours are empty', gaps, 'Close the day'));
  }

  /** Moves the focus to the first invalid reading. Returns false if all are valid. */
  private focusInvalid(onlyGroup?: number): boolean {
    const group = this.groups().findIndex(
      ({ lines }, i) => (onlyGroup ?? i) === i && lines.some((line) => this.isInvalid(line)),
    );
    const invalid = this.groups()[group]?.lines.find((line) => this.isInvalid(line));
    if (!invalid) return false;
    this.unfold(group, true);
    const focus = () => {
      const fieldState = this.fields()
        .find(({ field }) => field().key === invalid.key)
        ?.fieldTree();
      fieldState?.markAsTouched();
      fieldState?.focusBoundControl();
    };
    afterNextRender(focus, { injector: this.injector });
    return true;
  }

  private isInvalid({ key, field, value }: ReturnType<typeof linesOf>[number]) {
    const typed = this.entered()[key];
    return !!field && typed !== value && !!errorOf(field, typed);
  }

  /** Returns readings and photos as a text, such as `06:00 - 10:00 pH: 7.2`. */
  private describe(keys: readonly string[], values: Values) {
    const lines = this.groups().flatMap(({ hours, lines }) => lines.map((line) => ({ hours, ...line })));
    const texts = lines
      .filter(({ key }) => keys.includes(key))
      .map(({ hours, label, field, key }) => {
        const photos = values[key] as readonly unknown[];
        const value = field ? rowsOf([field], values)[0][1] : photos.length && 'a photo';
        return `${hours ?? ''} ${label}: ${value || '–'}`.trim();
      });
    return texts.join(', ');
  }

  /** Returns null if the day's form was deleted, undefined if it can't be read. */
  private async read(reader: FreshReader): Promise<WTPParameterGroup[] | null | undefined> {
    const groups = await reader.list<WTPParameterGroup>(this.rte(), { or: this.sheet().value() });
    return groups?.length === 0 ? null : groups;
  }

  private rte() {
    const { wflw_id, wfid } = this.task()!;
    return route`wf/tasks/wtp/${wflw_id || wfid}/${reverseDate(this.day())}`;
  }

  protected async load() {
    const sheet = this.sheet();
    const run = await this.runs.start(this.opened()!, this.day());
    // The user may have opened another task.
    if (sheet !== this.sheet()) return;
    if (run) {
      this.run.set(run);
      await this.api.load(sheet, this.rte());
    } else {
      sheet.reload = () => this.load();
      sheet.setData(undefined);
    }
  }

  private limitText(photos: number) {
    const limit = this.task()?.mx_img_ct ?? 0;
    return photos < limit ? undefined : `Max ${limit} can be uploaded `;
  }
}
