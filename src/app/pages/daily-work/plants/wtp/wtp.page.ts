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
import { Ask } from '@app/providers/api-service/ask';
import type { Look } from '@app/providers/api-service/look';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/same';
import { Entry } from '@app/providers/forms/entry';
import { Shared } from '@app/providers/records/shared';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens/screens';
import { PhotoPreviewComponent } from '@app/town/photos/photo-preview.component';
import { Photos } from '@app/town/photos/photos';
import { localDay, turned } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { FieldComponent } from '@app/ui/fields/field.component';
import { Values, faultOf, numbersIn, rowsOf } from '@app/ui/fields/fields';
import { outOfRange } from '@app/pages/daily-work/fence';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { RunningTask, Runs, completing } from '@app/pages/daily-work/run';
import { readingsForm } from '@app/pages/daily-work/unsent';
import { RunOf } from '@app/pages/daily-work/work.records';
import { attached, emptyHours, filledIn, linesOf, nameOf, valuesOf } from './sheet';
import { WTPParameterGroup } from './wtp.records';

addIcons({ cameraOutline, checkmarkCircle });

/** The day's readings, and whether that day is closed. */
interface SheetNow {
  groups: WTPParameterGroup[];
  isOver: boolean;
}

/**
 * A plant's readings of a day, on a sheet that the server makes up. What was entered stays on the phone until
 * the server has it and the run is complete.
 */
@Component({
  selector: 'app-wtp',
  imports: [BLOCKS, HomeButtonComponent, PhotoPreviewComponent],
  templateUrl: './wtp.page.html',
  styleUrl: './wtp.page.css',
})
export class WTPPage {
  private readonly ask = inject(Ask);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly runs = inject(Runs);
  private readonly screens = inject(Screens);

  protected readonly back = `${SANITARY}/CategoryWiseRun`;
  private readonly opened = opened<RunOf>();
  protected readonly task = computed(() => this.opened()?.wf);
  private readonly openedOn = chosenHere(() => turned(localDay()));
  protected readonly day = computed(() => this.opened()?.date ?? this.openedOn());
  /** Tells the readings from those of other plants and days. */
  private readonly form = computed(() => readingsForm(this.task() ?? {}, this.day()));
  private readonly run = chosenHere<RunningTask | undefined>(() => undefined);

  protected readonly sheet = chosenHere(() => new Loaded<WTPParameterGroup[]>([]));
  protected readonly groups = computed(() =>
    this.sheet()
      .value()
      .map((group, i) => ({ hours: group.hr_rge_nm, lines: linesOf(group, i) })),
  );
  /** Which groups the user has unfolded or folded again, and those that they are done with. */
  protected readonly unfolded = linkedSignal({
    source: this.form,
    computation: (): Readonly<Record<number, boolean>> => ({}),
  });
  protected readonly saved = signal<readonly number[]>([]);

  protected readonly entered = signal<Values>({});
  protected readonly photos: Photos = new Photos({
    inline: true,
    optional: () => true,
    located: true,
    nameOf,
    fenced: () => isSet(this.task()?.fnce_rng_in),
    refuse: (here, others) => outOfRange(here, this.task()!, this.task()!) ?? this.enough(others),
    dismiss: true,
  });
  private readonly readings: Shared<SheetNow> = {
    seen: () => (this.sheet().isKnown() ? { groups: this.sheet().value(), isOver: false } : undefined),
    read: (look) => this.read(look),
    values: ({ groups }) => valuesOf(groups),
    numbers: () => numbersIn(this.groups().flatMap(({ lines }) => lines.flatMap(({ field }) => field ?? []))),
    words: (keys, values) => this.said(keys, values),
  };
  protected readonly entry = new Entry(
    this.form,
    { entered: this.entered, photos: this.photos, saved: this.saved },
    {
      stays: () => 'unasked',
      whose: 'user',
      shared: () => this.readings,
      words: () => this.said(Object.keys(this.entered()), this.entered()),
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

  /** Folds a group that is filled in. Nothing is sent yet. */
  protected save(group: number) {
    if (this.leadToFault(group)) return;
    this.saved.update((all) => [...all.filter((it) => it !== group), group]);
    this.unfold(group, false);
  }

  /** Sends the sheet, over what others have entered by now. It can be sent again until the run is complete as well. */
  protected async submit() {
    if (this.leadToFault()) return;
    const run = this.run()!;
    const photos = await this.photos.settled();
    if (!photos) return;
    // The run is reported only once the readings are stored.
    const reported = this.entry.doubt();
    const isStored = reported?.rte === completing(run) && this.entry.unconfirmed.isAsSent(reported);
    if (!isStored && !(await this.send(run, photos))) return;
    if (!(await this.runs.complete(this.opened()!, run, this.entry))) return;
    this.entry.close();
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
      from: this.entry,
      of: this.readings,
      to,
      request: async ({ groups, isOver }, agreed) => {
        const entered = Object.fromEntries(Object.keys(to).map((key) => [key, agreed[key]]));
        const sheet = filledIn(groups, entered).map((group, i) => ({
          ...group,
          wflw_rn_id: run.wflw_rn_id,
          wflw_id: run.wflw_id,
          date: turned(this.day()),
          // marked only where somebody has touched it
          isExpanded: this.unfolded()[i] ?? group.isExpanded,
          saved: this.saved().includes(i) || group.saved,
        }));
        return (await this.mayClose(emptyHours(sheet), isOver)) ? ['wf/wtp/submit', sheet] : undefined;
      },
      // Nothing of the user's own is left: the sheet shows theirs.
      leave: () => {
        this.entry.begin();
        return this.load();
      },
      more: true,
      failed: 'The readings could not be sent.',
    });
  }

  /** Asks before a sheet with gaps closes the day, or one goes over a day that is closed already. */
  private async mayClose(empty: readonly string[], isOver: boolean) {
    const gaps = `Nothing is entered for ${empty.join(', ')}. After this, the day is closed.`;
    if (isOver)
      return this.messages.confirm(
        'This task is already complete',
        'Do you want to send what you entered anyway?',
        'Send',
      );
    return !empty.length || (await this.messages.confirm('Some hours are empty', gaps, 'Close the day'));
  }

  /** Goes to the first reading that isn't written as one, of a group or of all. False if there is none. */
  private leadToFault(only?: number): boolean {
    const group = this.groups().findIndex(
      ({ lines }, i) => (only ?? i) === i && lines.some((line) => this.isWrong(line)),
    );
    const wrong = this.groups()[group]?.lines.find((line) => this.isWrong(line));
    if (!wrong) return false;
    this.unfold(group, true);
    const lead = () => {
      const entry = this.fields()
        .find(({ field }) => field().key === wrong.key)
        ?.entry();
      entry?.markAsTouched();
      entry?.focusBoundControl();
    };
    afterNextRender(lead, { injector: this.injector });
    return true;
  }

  /** What others have entered stays as it stands. */
  private isWrong({ key, field, value }: ReturnType<typeof linesOf>[number]) {
    const typed = this.entered()[key];
    return !!field && typed !== value && !!faultOf(field, typed);
  }

  /** Readings and photos in words, with their hours. */
  private said(keys: readonly string[], values: Values) {
    const lines = this.groups().flatMap(({ hours, lines }) => lines.map((line) => ({ hours, ...line })));
    const its = lines
      .filter(({ key }) => keys.includes(key))
      .map(({ hours, label, field, key }) => {
        const photos = values[key] as readonly unknown[];
        const value = field ? rowsOf([field], values)[0][1] : photos.length && 'a photo';
        return `${hours ?? ''} ${label}: ${value || '–'}`.trim();
      });
    return its.join(', ');
  }

  /** Null when the day has no sheet any more, undefined when it can't be read. */
  private async read(look: Look): Promise<SheetNow | null | undefined> {
    const run = this.run();
    const [groups, isOver] = await Promise.all([
      look.list<WTPParameterGroup>(this.rte(), { or: this.sheet().value() }),
      !!run && this.runs.isOver(look, this.opened()!, run),
    ]);
    if (!groups || isOver === undefined) return undefined;
    return groups.length ? { groups, isOver } : null;
  }

  private rte() {
    const { wflw_id, wfid } = this.task()!;
    return route`wf/tasks/wtp/${wflw_id || wfid}/${turned(this.day())}`;
  }

  /** Loads the sheet of the task's run, which begins now if there is none. */
  protected async load() {
    const sheet = this.sheet();
    const run = await this.runs.start(this.opened()!, this.day());
    if (sheet !== this.sheet()) return; // another task was opened meanwhile
    if (run) {
      this.run.set(run);
      await this.ask.load(sheet, this.rte());
    } else {
      sheet.again = () => this.load();
      sheet.take(undefined);
    }
  }

  private enough(photos: number) {
    const most = this.task()?.mx_img_ct ?? 0;
    return photos < most ? undefined : `Max ${most} can be uploaded `;
  }
}
