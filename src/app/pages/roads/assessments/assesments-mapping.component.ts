import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import checkbox from '@icons/checkbox.svg';
import createOutline from '@icons/create-outline.svg';
import squareOutline from '@icons/square-outline.svg';
import { Api } from '@app/providers/api-service/api';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice } from '@app/providers/screens/screens';
import { fillFromOtherKeys } from '@app/providers/legacy-values';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { ChoicesComponent } from '@app/ui/search-select/choices.component';
import {
  AssessmentMappingCounts,
  AssessmentMappingRow,
  MappingRoad,
  RoadMappingUpdate,
} from './assesments-mapping.records';

addIcons({ checkbox, createOutline, squareOutline });

const PAGE_SIZE = 20;
const ASSESSMENTS_ROUTE = 'wrkMnt/dashboard/assesmentsdta';
/** No filters: the reply contains assessments with and without a road. */
const NO_FILTERS = { shwrdshvng: 'false', shwrdsnothvng: 'false' };

interface RoadOption {
  id: string;
  name: string;
}

/** The assessments to assign a road to: one (`single`), or several (`mltpl`). */
type SelectedAssessments = Pick<RoadMappingUpdate, 'asmnt' | 'code'>;

type Rows = readonly AssessmentMappingRow[];

/** The secretariat's property assessments. The user assigns roads to them. */
@Component({
  selector: 'app-assesments-mapping',
  imports: [UI_COMPONENTS],
  templateUrl: './assesments-mapping.component.html',
  styleUrl: './assesments-mapping.component.css',
})
export default class AssesmentsMappingComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly svm_id = inject(CurrentSecretariat).id;

  protected readonly search = signal('');
  /** Filters: without either of them, the list contains all assessments. */
  protected readonly showsAssessmentsWithRoad = rememberedChoice(() => false);
  protected readonly showsAssessmentsWithoutRoad = rememberedChoice(() => false);

  protected readonly rows = new Loadable<AssessmentMappingRow[]>([]);
  private nextPage = 0;
  /** Whether all rows are loaded. */
  protected readonly isFullyLoaded = signal(false);
  protected readonly isLoadingMore = signal(false);
  protected readonly visibleRows = computed(() =>
    searchRows(this.rows.value(), this.search(), (it) => [
      it.asmnt_nu,
      it.dr_nu,
      it.ownr_nm,
      it.mbl_nu,
      it.rdnm,
    ]),
  );

  protected readonly counts = new Loadable<AssessmentMappingCounts[] | undefined>(undefined);
  protected readonly figures = computed((): Figure[] => {
    const counts = this.counts.value();
    const figure = (label: string, key: keyof AssessmentMappingCounts) => ({
      label,
      value: counts && (counts[0]?.[key] ?? 0),
    });
    return [
      figure('Total number of Assesments', 'countasmntid'),
      figure('Total number of Assesments having roads', 'wthrdnmcnt'),
      figure('Total number of Assesments not having roads', 'wthoutrdnmcnt'),
    ];
  });

  /** Ids of the selected assessments. Undefined while no checkboxes are shown. */
  protected readonly allSelectedIds = signal<readonly number[] | undefined>(undefined);
  /** Ids of the selected assessments that are in the loaded list. */
  protected readonly selectedIds = computed(() => {
    const loadedIds = new Set(this.rows.value().map(({ asmnt_id }) => asmnt_id));
    return this.allSelectedIds()?.filter((id) => loadedIds.has(id));
  });

  /** The last chosen road. It is preselected for the next assessment. */
  private lastRoadIds: readonly string[] = [];
  private readonly roadSearch = signal('');

  protected load() {
    const rows = this.loadRows();
    this.loadCounts();
    return rows;
  }

  protected loadRows() {
    this.isFullyLoaded.set(false);
    return this.api.load(this.rows, ASSESSMENTS_ROUTE, {
      post: this.createQuery(0),
      failed: 'The assessments could not be loaded.',
      convert: (rows: AssessmentMappingRow[] | null) => {
        this.nextPage = 1;
        return rows ?? [];
      },
    });
  }

  protected async loadMore() {
    if (this.isLoadingMore()) return;
    this.isLoadingMore.set(true);
    const loading = this.api.list<AssessmentMappingRow>(ASSESSMENTS_ROUTE, {
      post: this.createQuery(this.nextPage * PAGE_SIZE),
      requester: this.rows,
      failed: 'The assessments could not be loaded.',
    });
    this.loadCounts();
    const page = await loading;
    this.isLoadingMore.set(false);
    if (page === undefined) return;
    this.nextPage++;
    this.rows.value.update((rows) => [...rows, ...page]);
    this.isFullyLoaded.set(!page.length);
  }

  protected selectOrAssign({ asmnt_id, asmnt_nu }: AssessmentMappingRow) {
    if (!asmnt_id) return undefined;
    const selectedIds = this.allSelectedIds();
    if (!selectedIds)
      return this.selectRoad({ asmnt: asmnt_id, code: 'single' }, `Assesment Number:${asmnt_nu ?? '–'}`);
    const others = selectedIds.filter((id) => id !== asmnt_id);
    this.allSelectedIds.set(others.length < selectedIds.length ? others : [...selectedIds, asmnt_id]);
    return undefined;
  }

  protected assignSelected(asmnt: readonly number[]) {
    if (asmnt.length) return this.selectRoad({ asmnt, code: 'mltpl' }, `${asmnt.length} selected assesments`);
    this.messages.toast('Please select Assesment number', 5000);
    return undefined;
  }

  private async selectRoad(assessments: SelectedAssessments, description: string) {
    const roads = await this.api.list<MappingRoad>('wrkmnt/rdslstasmnt', {
      post: { svm_id: this.svm_id() },
      overlay: true,
      failed: 'The roads could not be loaded.',
    });
    if (roads === undefined) return;
    const choices = roads
      .map((road) => fillFromOtherKeys(road, { ulb_nmc: 'rd_nm' }))
      .map(({ rd_id, ulb_nmc }) => ({ id: String(rd_id), name: ulb_nmc ?? '–' }));
    const rows = this.rows.value().filter(({ asmnt_id }) => [assessments.asmnt].flat().includes(asmnt_id));
    await this.modals.open(ChoicesComponent, {
      heading: 'Road-Assesment Mapping',
      subheading: description,
      options: signal(choices),
      selectedIds: this.lastRoadIds,
      search: this.roadSearch,
      submit: async (id?: string) => {
        const road = choices.find((it) => it.id === id);
        if (road) return this.assignRoad(assessments, description, road, rows);
        this.messages.toast('Please select road', 5000);
        return false;
      },
    });
  }

  private async assignRoad(
    assessments: SelectedAssessments,
    description: string,
    road: RoadOption,
    rows: Rows,
  ) {
    this.lastRoadIds = [road.id];
    let isRefused = false;
    const updated = await this.records.change<Rows, unknown>({
      sender: road,
      record: {
        seenVersion: () => rows,
        reread: (reader) => this.rereadRows(rows, reader),
        values: (now) => Object.fromEntries(now.map(({ asmnt_id, rdnm }) => [asmnt_id, rdnm ?? ''])),
        describe: (keys, roads) =>
          rows
            .filter(({ asmnt_id }) => keys.includes(`${asmnt_id}`))
            .map(
              ({ asmnt_id, asmnt_nu }) =>
                `${asmnt_nu ?? '–'}: now ${(roads[asmnt_id] as string) || 'no road'}`,
            )
            .join(', '),
      },
      newValues: Object.fromEntries(rows.map(({ asmnt_id }) => [asmnt_id, road.name])),
      action: {
        heading: 'Confirm!',
        question: `Do you want to update road for assesment number? ${description}: ${road.name}`,
        confirmLabel: 'Okay',
      },
      request: () => [
        'wrkmnt/update/rdslstasmnt',
        { ...assessments, road: road.id } satisfies RoadMappingUpdate,
      ],
      done: 'Road Updated Successfully',
      failed: 'The road could not be updated.',
      onUnconfirmed: () => this.load(),
      onRefused: () => (isRefused = true),
      messageMs: 5000,
    });
    if (!updated) return isRefused;
    this.allSelectedIds.update((ids) => ids && []);
    this.load();
    return true;
  }

  /**
   * Reads the pages with these assessments again, without the filter: an assessment with a new road may have left the
   * filtered list. If an assessment has moved to another page, its road counts as unchanged.
   */
  private async rereadRows(rows: Rows, reader: FreshReader): Promise<Rows | undefined> {
    const pages = new Set(rows.map(({ sno }) => Math.floor((sno - 1) / PAGE_SIZE)));
    const read = (page: number) =>
      reader.list(ASSESSMENTS_ROUTE, {
        post: { ...this.createQuery(page * PAGE_SIZE), ...NO_FILTERS },
        fallback: [...rows],
      });
    const lists = await Promise.all([...pages].map(read));
    const isOneOfThem = ({ asmnt_id }: AssessmentMappingRow) => rows.some((row) => row.asmnt_id === asmnt_id);
    return lists.every((list) => !!list) ? lists.flat().filter(isOneOfThem) : undefined;
  }

  private loadCounts() {
    this.api.load(this.counts, 'wrkMnt/dashboard/assesmentsdta/cnts', { post: { svm_id: this.svm_id() } });
  }

  private createQuery(rcrd_lngth: number) {
    const [shwrdshvng, shwrdsnothvng] = [
      this.showsAssessmentsWithRoad(),
      this.showsAssessmentsWithoutRoad(),
    ].map(String);
    return { svm_id: this.svm_id(), rcrd_lngth, shwrdshvng, shwrdsnothvng };
  }
}
