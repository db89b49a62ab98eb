import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import type { SentRequest } from '@app/providers/records/sent-request';
import { Messages } from '@app/providers/messages';
import { isSet, sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { sum } from '@app/ui/sums';
import { RoadWork, textsOfRoad, textsOfWork } from '@app/pages/roads/roads.records';
import { PlaceLineComponent } from '@app/pages/roads/place-line.component';
import { WorksComponent } from '@app/pages/roads/works.component';
import { CertifiedPothole, RoadTypeCount, SurveyRoad, SurveyRow } from '../potholes.records';
import { secretariats } from '../secretariats';
import { uncertified } from '../uncertified';
import { RoadPickerComponent } from './road-picker.component';

const COUNTS: [label: string, of: keyof SurveyRoad, tone?: Figure['tone']][] = [
  ['Identified', 'pthle_ct'],
  ['Completed', 'cmp_ct', 'success'],
  ['In Progress', 'pnd_ct', 'secondary'],
  ['Rejected', 'rjct_ct', 'danger'],
];

/** Route that lists a secretariat's potholes, certified ones too: filter them with `uncertified()`. */
const WAITING = 'admin/app/nocrtfy/pthlslist';

const total = (roads: readonly SurveyRoad[], of: keyof SurveyRoad) => sum(roads.map((road) => road[of]));

const figuresOf = (roads: readonly SurveyRoad[]): Figure[] =>
  COUNTS.map(([label, of, tone]) => {
    const value = total(roads, of);
    return { label, value, tone: value ? tone : undefined };
  });

/** The roads of a secretariat with their potholes, and the works on them. */
@Component({
  selector: 'app-potholes-details',
  imports: [BLOCKS, PlaceLineComponent, WorksComponent],
  templateUrl: './potholes-details.component.html',
  styleUrl: '../potholes.css',
})
export default class PotholesDetailsComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly workplace = inject(Session).workplace;

  protected readonly of = openedRecord<'/potholes/PotholesDetails'>();
  private readonly svm_id = computed(() => this.of()?.svm?.svm_id);
  protected readonly back = computed(() =>
    this.svm_id() || this.workplace()?.svm_id ? '/kostelvimrodi' : '/kostelvimrodi/potholesData',
  );
  /** Whether this is the user's own secretariat. Only its staff can certify the potholes. */
  protected readonly isOwn = computed(() => {
    const own = this.workplace()?.svm_id;
    return !!own && sameId(this.svm_id() ?? own, own);
  });

  protected readonly view = rememberedChoice<'roads' | 'works'>(() => 'roads');
  protected readonly search = rememberedChoice(() => '');
  protected readonly type = rememberedChoice<string | undefined>(() => undefined);

  protected readonly roads = new Loadable<SurveyRoad[]>([]);
  protected readonly types = new Loadable<RoadTypeCount[]>([]);
  protected readonly works = new Loadable<RoadWork[]>([]);

  protected readonly segments = computed(() => {
    const types = this.types.value();
    const all = sum(types.map(({ rd_ct }) => rd_ct));
    return [
      { id: '', name: `All [${this.types.isKnown() ? all : '–'}]` },
      ...types.map((it) => ({ id: String(it.rd_typ_id), name: `${it.rd_typ_nm || '–'} [${it.rd_ct ?? 0}]` })),
    ];
  });
  protected readonly total = computed(() => {
    const figures = figuresOf(this.roads.value());
    return this.roads.isKnown() ? figures : figures.map((it) => ({ ...it, value: undefined }));
  });
  protected readonly volume = computed(() => total(this.roads.value(), 'vol').toFixed(3));
  protected readonly shownRoads = computed(() =>
    matching(this.roads.value(), this.search(), textsOfRoad).map((road) => ({
      road,
      figures: figuresOf([road]),
    })),
  );
  protected readonly shownWorks = computed(() => matching(this.works.value(), this.search(), textsOfWork));

  protected readonly secretariatOf = secretariats(this.roads.value);
  protected readonly roadOf = ({ road }: { road: SurveyRoad }) => road.rd_id;
  protected readonly isSet = isSet;

  protected load() {
    const post = { svm_id: this.svm_id() };
    this.loadRoads();
    this.loadTypes();
    this.api.load<RoadWork[], { results?: RoadWork[] }>(this.works, 'wrkMnt/roads/works/list', {
      post,
      convert: (data) => data?.results ?? [],
      ms: 4000,
    });
  }

  protected choose(type: string) {
    this.type.set(type);
    this.loadRoads();
  }

  protected open(row: SurveyRow) {
    return this.screens.open('/potholes/addpotholes', row);
  }

  protected async pick() {
    const road: SurveyRoad | undefined = await this.modals.open(RoadPickerComponent, {
      svm_id: this.svm_id(),
      listed: this.roads.value(),
    });
    if (road) await this.open(road);
  }

  /** Certifies the potholes, once the user has confirmed their number. */
  protected async certify() {
    const post = { svm_id: this.workplace()!.svm_id };
    const all = await this.api.list<CertifiedPothole>(WAITING, {
      post,
      overlay: true,
      failed: 'The potholes could not be loaded.',
    });
    if (!all) return;
    const pthle_id = uncertified(all);
    const question = `I confirm, I have inspected all the roads and ${pthle_id.length} number of potholes are identified in my ward secretariat as on date`;
    let isConfirmed = false;
    /**
     * Checks whether a certificate has arrived although no reply came. Before the user confirms a new one, it
     * checks the last one, which has arrived if no pothole is left to certify. If that was for 0 potholes,
     * nothing shows whether it has arrived, so it counts as missing.
     */
    const run = async ({ body }: SentRequest) => {
      const sent: readonly CertifiedPothole[] = body.pthle_id;
      if (!isConfirmed) return sent.length > 0 && !pthle_id.length && { data: undefined };
      if (!sent.length) return undefined;
      const now = await this.api.freshReader().list<CertifiedPothole>(WAITING, { post });
      const isWaiting = ({ pthle_id: id }: CertifiedPothole) => sent.some((it) => sameId(it.pthle_id, id));
      return now && !uncertified(now).some(isWaiting) && { data: undefined };
    };
    const certified = await this.records.add({
      sender: this,
      parent: 'none',
      arrivalCheck: { run },
      request: async () => {
        isConfirmed = !!(await this.messages.confirm('Alert!', question, 'Yes', 'No'));
        // Despite its name, `pthle_id` must contain whole rows, not ids.
        return isConfirmed ? ['admin/app/crtfypthle', { pthle_id }] : undefined;
      },
      done: 'Potholes Successfully Certified',
      failed: 'The potholes could not be certified.',
      onUnconfirmed: () => this.loadRoads(),
      ms: 4000,
    });
    if (!certified) return;
    this.loadRoads();
    this.loadTypes();
  }

  private loadRoads() {
    const post = { rd_typ_id: this.type(), svm_id: this.svm_id() };
    return this.api.load(this.roads, 'admin/app/roads/list', { post, ms: 4000 });
  }

  private async loadTypes() {
    const post = { svm_id: this.svm_id() };
    await this.api.load(this.types, 'admin/app/roads/type/list', { post, ms: 4000 });
    const isGone = !this.types.value().some(({ rd_typ_id }) => sameId(rd_typ_id, this.type()));
    if (this.type() && this.types.state() === 'ready' && isGone) this.choose('');
  }
}
