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
import { isFlagSet } from '@app/providers/compare';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { PhotoPreviewComponent } from '@app/town/photos/photo-preview.component';
import { Photos } from '@app/town/photos/photos';
import { localDay, reverseDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { FieldComponent } from '@app/ui/fields/field.component';
import { Values, errorOf, numericFieldKeys, toLabelRows } from '@app/ui/fields/fields';
import { outOfRangeMessage } from '@app/pages/daily-work/fence';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import { RunningTask, Runs, completionRoute } from '@app/pages/daily-work/task-runs';
import { readingsDraftName } from '@app/pages/daily-work/task-drafts';
import { TaskParams } from '@app/pages/daily-work/work.records';
import {
  toAttachmentsByLine,
  findEmptyHours,
  fillSheet,
  toSheetLines,
  lineNameOf,
  toReadingsByLine,
} from './sheet';
import { WTPParameterGroup } from './wtp.records';

addIcons({ cameraOutline, checkmarkCircle });

/** A form for a plant's readings on one day. The server defines its fields. See `Runs` and docs/sending.md. */
@Component({
  selector: 'app-wtp',
  imports: [UI_COMPONENTS, HomeButtonComponent, PhotoPreviewComponent],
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

  protected readonly back = `${SANITARY_PATH}/CategoryWiseRun`;
  private readonly openedTask = openedRecord<TaskParams>();
  protected readonly task = computed(() => this.openedTask()?.wf);
  private readonly dateScreenWasOpened = rememberedChoice(() => reverseDate(localDay()));
  protected readonly day = computed(() => this.openedTask()?.date ?? this.dateScreenWasOpened());
  private readonly draftName = computed(() => readingsDraftName(this.task() ?? {}, this.day()));
  private readonly run = rememberedChoice<RunningTask | undefined>(() => undefined);

  protected readonly sheet = rememberedChoice(() => new Loadable<WTPParameterGroup[]>([]));
  protected readonly groups = computed(() =>
    this.sheet()
      .value()
      .map((group, i) => ({ hours: group.hr_rge_nm, lines: toSheetLines(group, i) })),
  );
  /** Groups that the user has expanded (true) or collapsed (false), by index. */
  protected readonly expandedGroups = linkedSignal({
    source: this.draftName,
    computation: (): Readonly<Record<number, boolean>> => ({}),
  });
  /** Indexes of the groups that the user has finished with "save". */
  protected readonly finishedGroups = signal<readonly number[]>([]);

  protected readonly enteredReadings = signal<Values>({});
  protected readonly photos: Photos = new Photos({
    sendsPhotosInline: true,
    isOptional: () => true,
    savesLocation: true,
    labelOf: lineNameOf,
    isLocationRestricted: () => isFlagSet(this.task()?.fnce_rng_in),
    whyNotAllowed: (location, photoCount) =>
      outOfRangeMessage(location, this.task()!, this.task()!) ?? this.photoLimitMessage(photoCount),
    hasDismissButton: true,
  });
  private readonly sharedReadings: SharedRecord<WTPParameterGroup[]> = {
    seenVersion: () => (this.sheet().isKnown() ? this.sheet().value() : undefined),
    reread: (reader) => this.readParameterGroups(reader),
    values: toReadingsByLine,
    numericKeys: () =>
      numericFieldKeys(this.groups().flatMap(({ lines }) => lines.flatMap(({ field }) => field ?? []))),
    describe: (keys, values) => this.describeReadings(keys, values),
  };
  protected readonly draftForm = new DraftForm(
    this.draftName,
    { entered: this.enteredReadings, photos: this.photos, saved: this.finishedGroups },
    {
      keepsDraft: () => 'unasked',
      draftOwner: 'user',
      sharedRecord: () => this.sharedReadings,
      describe: () => this.describeReadings(Object.keys(this.enteredReadings()), this.enteredReadings()),
      additionalChangedKeys: () => this.photos.all().map((photo) => photo.data().slot!),
    },
  );
  protected readonly hasInput = computed(
    () => Object.keys(this.enteredReadings()).length > 0 || this.photos.all().length > 0,
  );
  private readonly fieldComponents = viewChildren(FieldComponent);

  protected setReading(key: string, value: unknown) {
    this.enteredReadings.update((all) => ({ ...all, [key]: value }));
  }

  protected setExpanded(group: number, isExpanded: boolean) {
    this.expandedGroups.update((all) => ({ ...all, [group]: isExpanded }));
  }

  /** Marks a group as finished and collapses it. Nothing is sent yet. */
  protected finishGroup(group: number) {
    if (this.focusFirstInvalidReading(group)) return;
    this.finishedGroups.update((all) => [...all.filter((it) => it !== group), group]);
    this.setExpanded(group, false);
  }

  protected async submit() {
    if (this.focusFirstInvalidReading()) return;
    const run = this.run()!;
    const photos = await this.photos.prepareToSend();
    if (!photos) return;
    // If the readings are saved, and only the task's completion got no reply, don't send them again.
    const earlier = this.draftForm.unconfirmedRequest();
    const isStored =
      earlier?.rte === completionRoute(run) && this.draftForm.requestTracker.isUnchangedSince(earlier);
    if (!isStored && !(await this.sendReadings(run, photos))) return;
    if (!(await this.runs.complete(this.openedTask()!, run, this.draftForm))) return;
    this.draftForm.close();
    this.messages.toast('Task completed successfully', 3000, { hasDismissButton: true, outcome: 'success' });
    await this.screens.navigateBack(`${SANITARY_PATH}/wflw`);
  }

  private sendReadings(run: RunningTask, photos: Parameters<typeof toAttachmentsByLine>[0]) {
    const isFenced = isFlagSet(run.fnce_rng_in);
    const newReadings = {
      ...this.enteredReadings(),
      ...toAttachmentsByLine(photos.map((photo) => (isFenced ? { ...photo, at: undefined } : photo))),
    };
    return this.records.change({
      sender: this.draftForm,
      record: this.sharedReadings,
      newValues: newReadings,
      request: async (groups, mergedValues) => {
        const readings = Object.fromEntries(Object.keys(newReadings).map((key) => [key, mergedValues[key]]));
        const sheet = fillSheet(groups, readings).map((group, i) => ({
          ...group,
          wflw_rn_id: run.wflw_rn_id,
          wflw_id: run.wflw_id,
          date: reverseDate(this.day()),
          isExpanded: this.expandedGroups()[i] ?? group.isExpanded,
          saved: this.finishedGroups().includes(i) || group.saved,
        }));
        return (await this.confirmEmptyHours(findEmptyHours(sheet))) ? ['wf/wtp/submit', sheet] : undefined;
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

  private async confirmEmptyHours(emptyHours: readonly string[]) {
    const question = `Nothing is entered for ${emptyHours.join(', ')}. After this, the day is closed.`;
    return (
      !emptyHours.length || (await this.messages.confirm('Some hours are empty', question, 'Close the day'))
    );
  }

  /** Moves the focus to the first invalid reading. Returns false if all are valid. */
  private focusFirstInvalidReading(onlyGroup?: number): boolean {
    const group = this.groups().findIndex(
      ({ lines }, i) => (onlyGroup ?? i) === i && lines.some((line) => this.isInvalid(line)),
    );
    const invalid = this.groups()[group]?.lines.find((line) => this.isInvalid(line));
    if (!invalid) return false;
    this.setExpanded(group, true);
    const focus = () => {
      const fieldState = this.fieldComponents()
        .find(({ field }) => field().key === invalid.key)
        ?.fieldTree();
      fieldState?.markAsTouched();
      fieldState?.focusBoundControl();
    };
    afterNextRender(focus, { injector: this.injector });
    return true;
  }

  private isInvalid({ key, field, value }: ReturnType<typeof toSheetLines>[number]) {
    const typed = this.enteredReadings()[key];
    return !!field && typed !== value && !!errorOf(field, typed);
  }

  /** Returns readings and photos as a text, such as `06:00 - 10:00 pH: 7.2`. */
  private describeReadings(keys: readonly string[], values: Values) {
    const lines = this.groups().flatMap(({ hours, lines }) => lines.map((line) => ({ hours, ...line })));
    const texts = lines
      .filter(({ key }) => keys.includes(key))
      .map(({ hours, label, field, key }) => {
        const photos = values[key] as readonly unknown[];
        const value = field ? toLabelRows([field], values)[0][1] : photos.length && 'a photo';
        return `${hours ?? ''} ${label}: ${value || '–'}`.trim();
      });
    return texts.join(', ');
  }

  /** Returns null if the day's form was deleted, undefined if it can't be read. */
  private async readParameterGroups(reader: FreshReader): Promise<WTPParameterGroup[] | null | undefined> {
    const groups = await reader.list<WTPParameterGroup>(this.rte(), { fallback: this.sheet().value() });
    return groups?.length === 0 ? null : groups;
  }

  private rte() {
    const { wflw_id, wfid } = this.task()!;
    return route`wf/tasks/wtp/${wflw_id || wfid}/${reverseDate(this.day())}`;
  }

  protected async load() {
    const sheet = this.sheet();
    const run = await this.runs.start(this.openedTask()!, this.day());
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

  private photoLimitMessage(photoCount: number) {
    const limit = this.task()?.mx_img_ct ?? 0;
    return photoCount < limit ? undefined : `Max ${limit} can be uploaded `;
  }
}
