import { Component, computed, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import type { SentRequest } from '@app/providers/records/sent-request';
import { Messages } from '@app/providers/messages';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { sum } from '@app/ui/sums';
import { RoadWork, getRoadSearchTexts, getWorkSearchTexts } from '@app/pages/roads/roads.records';
import { AreaNamesComponent } from '@app/pages/roads/area-names.component';
import { WorksComponent } from '@app/pages/roads/works.component';
import { PotholeCertification, RoadTypeCount, SurveyRoad, RoadOrWork } from '../potholes.records';
import { createSecretariatNameLookup } from '../secretariat-name-lookup';
import { filterUncertified } from '../uncertified';
import { RoadPickerComponent } from './road-picker.component';

const ROAD_FIGURES: [label: string, key: keyof SurveyRoad, tone?: Figure['tone']][] = [
  ['Identified', 'pthle_ct'],
  ['Completed', 'cmp_ct', 'success'],
  ['In Progress', 'pnd_ct', 'secondary'],
  ['Rejected', 'rjct_ct', 'danger'],
];

/** Route that lists a secretariat's potholes, certified ones too: filter them with `filterUncertified()`. */
const POTHOLES_TO_CERTIFY_ROUTE = 'admin/app/nocrtfy/pthlslist';

const sumOf = (roads: readonly SurveyRoad[], key: keyof SurveyRoad) => sum(roads.map((road) => road[key]));

const figuresOf = (roads: readonly SurveyRoad[]): Figure[] =>
  ROAD_FIGURES.map(([label, key, tone]) => {
    const value = sumOf(roads, key);
    return { label, value, tone: value ? tone : undefined };
  });

/** The roads of a secretariat with their potholes, and the works on them. */
@Component({
  selector: 'app-potholes-details',
  imports: [UI_COMPONENTS, AreaNamesComponent, WorksComponent],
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

  protected readonly openedArea = openedRecord<'/potholes/PotholesDetails'>();
  private readonly svm_id = computed(() => this.openedArea()?.svm?.svm_id);
  protected readonly back = computed(() =>
    this.svm_id() || this.workplace()?.svm_id ? '/kostelvimrodi' : '/kostelvimrodi/potholesData',
  );
  /** Whether this is the user's own secretariat. Only its staff can certify the potholes. */
  protected readonly isOwnSecretariat = computed(() => {
    const ownId = this.workplace()?.svm_id;
    return !!ownId && sameId(this.svm_id() ?? ownId, ownId);
  });

  protected readonly view = rememberedChoice<'roads' | 'works'>(() => 'roads');
  protected readonly search = rememberedChoice(() => '');
  protected readonly selectedRoadTypeId = rememberedChoice<string | undefined>(() => undefined);

  protected readonly roads = new Loadable<SurveyRoad[]>([]);
  protected readonly roadTypes = new Loadable<RoadTypeCount[]>([]);
  protected readonly works = new Loadable<RoadWork[]>([]);

  protected readonly roadTypeOptions = computed(() => {
    const types = this.roadTypes.value();
    const all = sum(types.map(({ rd_ct }) => rd_ct));
    return [
      { id: '', name: `All [${this.roadTypes.isKnown() ? all : '–'}]` },
      ...types.map((it) => ({ id: String(it.rd_typ_id), name: `${it.rd_typ_nm || '–'} [${it.rd_ct ?? 0}]` })),
    ];
  });
  protected readonly totalFigures = computed(() => {
    const figures = figuresOf(this.roads.value());
    return this.roads.isKnown() ? figures : figures.map((it) => ({ ...it, value: undefined }));
  });
  protected readonly totalVolume = computed(() => sumOf(this.roads.value(), 'vol').toFixed(3));
  protected readonly visibleRoads = computed(() =>
    searchRows(this.roads.value(), this.search(), getRoadSearchTexts).map((road) => ({
      road,
      figures: figuresOf([road]),
    })),
  );
  protected readonly visibleWorks = computed(() =>
    searchRows(this.works.value(), this.search(), getWorkSearchTexts),
  );

  protected readonly secretariatNameOf = createSecretariatNameLookup(this.roads.value);
  protected readonly roadIdOf = ({ road }: { road: SurveyRoad }) => road.rd_id;
  protected readonly isFlagSet = isFlagSet;

  protected load() {
    const post = { svm_id: this.svm_id() };
    this.loadRoads();
    this.loadRoadTypes();
    this.api.load<RoadWork[], { results?: RoadWork[] }>(this.works, 'wrkMnt/roads/works/list', {
      post,
      convert: (data) => data?.results ?? [],
      messageMs: 4000,
    });
  }

  protected selectRoadType(typeId: string) {
    this.selectedRoadTypeId.set(typeId);
    this.loadRoads();
  }

  protected openPotholes(row: RoadOrWork) {
    return this.screens.open('/potholes/addpotholes', row);
  }

  protected async selectRoad() {
    const road: SurveyRoad | undefined = await this.modals.open(RoadPickerComponent, {
      svm_id: this.svm_id(),
      excludedRoads: this.roads.value(),
    });
    if (road) await this.openPotholes(road);
  }

  /** Certifies the potholes, once the user has confirmed their number. */
  protected async certify() {
    const post = { svm_id: this.workplace()!.svm_id };
    const potholes = await this.api.list<PotholeCertification>(POTHOLES_TO_CERTIFY_ROUTE, {
      post,
      overlay: true,
      failed: 'The potholes could not be loaded.',
    });
    if (!potholes) return;
    const pthle_id = filterUncertified(potholes);
    const question = `I confirm, I have inspected all the roads and ${pthle_id.length} number of potholes are identified in my ward secretariat as on date`;
    let isConfirmed = false;
    /**
     * Checks whether a certificate has arrived although no reply came. Before the user confirms a new one, it
     * checks the last one, which has arrived if no pothole is left to certify. If that was for 0 potholes,
     * nothing shows whether it has arrived, so it counts as missing.
     */
    const run = async ({ body }: SentRequest) => {
      const sent: readonly PotholeCertification[] = body.pthle_id;
      if (!isConfirmed) return sent.length > 0 && !pthle_id.length && { data: undefined };
      if (!sent.length) return undefined;
      const latestPotholes = await this.api
        .createFreshReader()
        .list<PotholeCertification>(POTHOLES_TO_CERTIFY_ROUTE, { post });
      const wasSent = ({ pthle_id: id }: PotholeCertification) => sent.some((it) => sameId(it.pthle_id, id));
      return latestPotholes && !filterUncertified(latestPotholes).some(wasSent) && { data: undefined };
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
      messageMs: 4000,
    });
    if (!certified) return;
    this.loadRoads();
    this.loadRoadTypes();
  }

  private loadRoads() {
    const post = { rd_typ_id: this.selectedRoadTypeId(), svm_id: this.svm_id() };
    return this.api.load(this.roads, 'admin/app/roads/list', { post, messageMs: 4000 });
  }

  private async loadRoadTypes() {
    const post = { svm_id: this.svm_id() };
    await this.api.load(this.roadTypes, 'admin/app/roads/type/list', { post, messageMs: 4000 });
    const isTypeMissing = !this.roadTypes
      .value()
      .some(({ rd_typ_id }) => sameId(rd_typ_id, this.selectedRoadTypeId()));
    if (this.selectedRoadTypeId() && this.roadTypes.state() === 'ready' && isTypeMissing)
      this.selectRoadType('');
  }
}
