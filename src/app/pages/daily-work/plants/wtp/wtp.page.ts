import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from '@app/providers/icons';
import cameraOutline from '@icons/camera-outline.svg';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/api-service/same-id';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { Screens, chosenHere, opened } from '@app/providers/screens';
import { PhotoPreviewComponent } from '@app/town/photos/photo-preview.component';
import { Photos } from '@app/town/photos/photos';
import { localDay } from '@app/ui/days';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { FieldComponent } from '@app/ui/fields/field.component';
import { Values } from '@app/ui/fields/fields';
import { FoldComponent } from '@app/ui/fold/fold.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { TemplateDirective } from '@app/ui/template.directive';
import { outOfRange } from '@app/pages/daily-work/fence';
import { HomeButtonComponent } from '@app/pages/daily-work/home-button.component';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { RunningTask, Runs, turned } from '@app/pages/daily-work/run';
import { RunOf } from '@app/pages/daily-work/work.records';
import { filledIn, linesOf } from './sheet';
import { WTPParameterGroup } from './wtp.records';

addIcons({ cameraOutline, checkmarkCircle });

/**
 * A plant's readings of a day, on a sheet that the server makes up. What was entered stays on the phone until
 * the server has it and the run is complete.
 */
@Component({
  selector: 'app-wtp',
  imports: [
    EmptyStateComponent,
    FieldComponent,
    FoldComponent,
    HomeButtonComponent,
    IonButton,
    IonFooter,
    IonIcon,
    LoadStateComponent,
    PageComponent,
    PhotoPreviewComponent,
    TemplateDirective,
    TranslatePipe,
  ],
  templateUrl: './wtp.page.html',
  styleUrl: './wtp.page.css',
})
export class WTPPage {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly runs = inject(Runs);
  private readonly screens = inject(Screens);

  protected readonly back = `${SANITARY}/CategoryWiseRun`;
  private readonly opened = opened<RunOf>();
  protected readonly task = computed(() => this.opened()?.wf);
  private readonly openedOn = chosenHere(() => turned(localDay()));
  protected readonly day = computed(() => this.opened()?.date ?? this.openedOn());
  private readonly run = chosenHere<RunningTask | undefined>(() => undefined);

  protected readonly sheet = chosenHere(() => new Loaded<WTPParameterGroup[]>([]));
  protected readonly groups = computed(() =>
    this.sheet()
      .value()
      .map((group, i) => ({ hours: group.hr_rge_nm, lines: linesOf(group, i) })),
  );
  /** The unfolded groups, and those that the user is done with. */
  protected readonly unfolded = linkedSignal({
    source: this.task,
    computation: (): readonly number[] => [],
  });
  protected readonly saved = signal<readonly number[]>([]);

  protected readonly entered = signal<Values>({});
  protected readonly photos: Photos = new Photos({
    inline: true,
    located: true,
    fenced: () => isSet(this.task()?.fnce_rng_in),
    refuse: (here, others) => outOfRange(here, this.task()!, this.task()!) ?? this.enough(others),
  });
  protected readonly entry = new Entry(() => `readings ${this.task()?.wflw_id} ${this.day()}`, {
    entered: this.entered,
    photos: this.photos,
    saved: this.saved,
  });
  protected readonly isBegun = computed(
    () => Object.keys(this.entered()).length > 0 || this.photos.all().length > 0,
  );

  ionViewWillEnter() {
    if (this.task()) this.load();
  }

  protected enter(key: string, value: unknown) {
    this.entered.update((all) => ({ ...all, [key]: value }));
  }

  protected unfold(group: number, open: boolean) {
    this.unfolded.update((all) => [...all.filter((it) => it !== group), ...(open ? [group] : [])]);
  }

  /** Folds a group that is filled in. Nothing is sent yet. */
  protected save(group: number) {
    this.saved.update((all) => [...all.filter((it) => it !== group), group]);
    this.unfold(group, false);
  }

  /** Sends the sheet. It can be sent again until the run is complete as well. */
  protected async submit() {
    const run = this.run()!;
    const photos = await this.photos.settled();
    if (!photos) return;
    const date = turned(this.day());
    const sheet = filledIn(this.sheet().value(), this.entered(), photos).map((group, i) => ({
      ...group,
      wflw_rn_id: run.wflw_rn_id,
      wflw_id: run.wflw_id,
      date,
      isExpanded: this.unfolded().includes(i),
      saved: this.saved().includes(i),
    }));
    const failed = 'The readings could not be sent.';
    if (!(await this.ask.send('wf/wtp/submit', sheet, { from: this.entry, more: true, failed }))) return;
    if (!(await this.runs.complete(run))) return;
    this.entry.close();
    this.messages.toast('Task completed successfully', 3000, { outcome: 'success' });
    await this.screens.navigateBack(`${SANITARY}/wflw`);
  }

  /** Loads the sheet of the task's run, which begins now if there is none. */
  private async load() {
    const sheet = this.sheet();
    const run = await this.runs.start(this.task()!, this.day());
    if (sheet !== this.sheet()) return; // another task was opened meanwhile
    this.run.set(run);
    if (run) {
      await this.ask.load(sheet, route`wf/tasks/wtp/${run.wflw_id}/${turned(this.day())}`);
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
