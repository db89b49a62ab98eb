import { Component, computed, inject, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import chevronForward from '@icons/chevron-forward.svg';
import { Api } from '@app/providers/api-service/api';
import { hasLevel } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { DogListRow, DogStageCounts, DogSterilizationCounts } from './dogs.records';

addIcons({ add, chevronForward });

/** Cards that filter the dogs: all, caught, sterilised, released. */
type DogFilter = 'ttl_crd' | 'pndng' | 'cmpltd' | 'rlsd';

/** Returns undefined until the counts are loaded. */
const countOf = <Row>(counts: Loadable<Row[]>, key: keyof Row) =>
  counts.isKnown() ? ((counts.value().at(0)?.[key] as Figure['value']) ?? 0) : undefined;

/** Lists the caught dogs. Cards count them by stage, and filter the list. */
@Component({
  selector: 'app-dbc-home',
  imports: [UI_COMPONENTS],
  templateUrl: './dbc-home.component.html',
  styleUrl: './dbc-home.component.css',
})
export default class DbcHomeComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  private readonly screens = inject(Screens);

  protected readonly counts = new Loadable<DogStageCounts[]>([]);
  protected readonly summary = new Loadable<DogSterilizationCounts[]>([]);
  protected readonly dogs = new Loadable<DogListRow[]>([]);
  protected readonly selectedFilter = rememberedChoice<DogFilter>(() => 'pndng');

  private readonly page = viewChild.required(PageComponent);
  protected readonly STATE_LABELS: Record<number, string> = { 1: 'Captured', 2: 'Sterilized', 3: 'Released' };
  protected readonly role = this.session.role;
  protected readonly isTownUser = computed(() => hasLevel('town', this.role()));
  protected readonly canAdd = computed(() => isFlagSet(this.role()?.abc_add_in));
  protected readonly workplaceText = computed(() => {
    const town = this.session.workplace()?.ulb_nm;
    const svm = this.currentSecretariat.name();
    return `${town ? `ULB - ${town}` : ''}${svm ? `, WS - ${svm}` : ''}`;
  });
  protected readonly stageFigures = computed((): Figure[] => {
    const { stg1_nm, stg2_nm, stg3_nm } = this.counts.value().at(0) ?? {};
    return [
      this.createStageFigure('pndng', stg1_nm || this.STATE_LABELS[1], countOf(this.counts, 'ttl_stg1_ct')),
      this.createStageFigure('cmpltd', stg2_nm || this.STATE_LABELS[2], countOf(this.counts, 'ttl_stg2_ct')),
      this.createStageFigure('rlsd', stg3_nm || this.STATE_LABELS[3], countOf(this.counts, 'ttl_stg3_ct')),
    ];
  });
  protected readonly caughtCount = computed(() => countOf(this.counts, 'ttl_rec') ?? '–');
  protected readonly totalDogCount = computed(() => countOf(this.summary, 'strlzd_vcnated') ?? '–');
  protected readonly sterilizationFigures = computed((): Figure[] => [
    { label: 'Dogs sterilized & vaccinated', value: countOf(this.summary, 'no_strlzd_vcnated') },
    { label: 'To be sterilized & vaccinated', value: countOf(this.summary, 'strilized') },
    { label: '% of sterliziation & vaccination', value: countOf(this.summary, 'per') },
  ]);

  protected load() {
    const { dstrt_id: distct_id, ulb_id, svm_id } = this.session.workplace() ?? {};
    this.api.load(this.counts, 'anmlbrth/crd-dtls', { quiet: true });
    if (this.isTownUser()) {
      const post = { distct_id, ulb_id, svm_id };
      this.api.load(this.summary, 'anmlbrth/getcrdsdta', { post, quiet: true });
    }
    this.loadDogs();
  }

  protected selectFilter(filter: DogFilter) {
    this.selectedFilter.set(filter);
    this.loadDogs();
  }

  /** Shows the caught dogs from the top: the new dog will appear there. */
  protected add() {
    this.selectedFilter.set('pndng');
    this.page().scrollToTop();
    return this.screens.open('/dog-birth-control/add-dogs');
  }

  protected isReleased = (dog: DogListRow) => sameId(dog.crnt_stg_id, 3);
  protected toneOf = (dog: DogListRow) => (this.isReleased(dog) ? 'success' : 'info');

  protected open(dog: DogListRow) {
    return this.screens.open('/dog-birth-control/dbc-smry', { dogId: dog.dg_id });
  }

  protected openPhoto({ imge_url_tx }: DogListRow) {
    return this.modals.open(ImagePreviewComponent, { photos: [{ url: imge_url_tx! }] });
  }

  private loadDogs() {
    this.api.load(this.dogs, route`anmlbrth/dgdtls/${this.selectedFilter()}`);
    this.dogs.reload = () => this.load();
  }

  private createStageFigure(filter: DogFilter, label: string, value?: Figure['value']): Figure {
    return {
      label,
      value,
      isSelected: this.selectedFilter() === filter,
      onTap: () => this.selectFilter(filter),
    };
  }
}
