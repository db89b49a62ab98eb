import { Component, computed, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { isFlagSet } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { OptionsByKey, Values } from '@app/ui/fields/fields';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { AreaNamesComponent } from '@app/pages/roads/area-names.component';
import { RoadArea, getRoadSearchTexts, getWorkSearchTexts } from '@app/pages/roads/roads.records';
import { WorksComponent } from '@app/pages/roads/works.component';
import { createWorkListRequest } from './forms';
import { AssetKind, AssetContext, WorkTab, createAssetQuery } from './asset-kind';
import { Road, ServerRow, Work } from './asset.records';
import { RoadComponent } from './road.component';
import { WorkComponent } from './work.component';
import { WORK_KINDS, WorkKind, groupWorksByState } from './works';

type View = 'roads' | 'works';
type WorkState = keyof ReturnType<typeof groupWorksByState>;

/** Returns a colour for repairs in progress (`p_wr_ct`) and completed ones (`c_wr_ct`). */
const toneOf = (key: string): Figure['tone'] => {
  if (key.endsWith('p_wr_ct')) return 'secondary';
  return key.endsWith('c_wr_ct') ? 'success' : undefined;
};

const figuresOf = (labels: Readonly<Record<string, string>>, row: ServerRow | undefined): Figure[] =>
  Object.entries(labels).map(([key, label]) => {
    const value = row && ((row[key] as number) || 0);
    return { label, value, tone: value ? toneOf(key) : undefined };
  });

/** A secretariat's assets of one kind: a tab with the roads, and one with the works. */
@Component({
  selector: 'app-asset-roads',
  imports: [UI_COMPONENTS, AreaNamesComponent, WorksComponent],
  templateUrl: './asset-roads.component.html',
  styleUrl: './asset-roads.component.css',
})
export default class AssetRoadsComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  private readonly drafts = inject(Drafts);
  private readonly workplace = inject(Session).workplace;
  private readonly url = inject(Router).url;

  readonly assetKind = input.required<AssetKind>();

  private readonly openedArea = openedRecord<RoadArea>();
  protected readonly context = computed((): AssetContext => {
    const { ulb = this.workplace(), svm = this.currentSecretariat.svm() ?? undefined } =
      this.openedArea() ?? {};
    const { optionLists, valuesForNextForm, lastWorkTab, api, works } = this;
    return {
      assetKind: this.assetKind(),
      ulb,
      svm,
      works,
      api,
      optionLists,
      valuesForNextForm,
      lastWorkTab,
      reload: () => this.reload(),
    };
  });

  protected readonly view = rememberedChoice<View>(() => 'roads');
  protected readonly search = rememberedChoice(() => '');
  protected readonly hidesEmptyRoads = rememberedChoice(() => false);
  protected readonly workKind = rememberedChoice<WorkKind>(() => 'All');
  protected readonly workState = rememberedChoice<WorkState>(() => 'all');

  private readonly optionLists = new Loadable<OptionsByKey>({});
  private readonly valuesForNextForm = signal<Values>({});
  private readonly lastWorkTab = signal<WorkTab>('details');
  protected readonly figures = new Loadable<ServerRow[]>([]);
  protected readonly roads = new Loadable<Road[]>([]);
  protected readonly works = new Loadable<Work[]>([]);

  protected readonly workKinds = WORK_KINDS;
  protected readonly totalFigures = computed(() => {
    const emptyRow = this.figures.state() === 'ready' ? {} : undefined;
    const [first, ...others] = figuresOf(
      this.assetKind().figureLabels,
      this.figures.value().at(0) ?? emptyRow,
    );
    return [{ ...first, groupHeading: this.assetKind().title }, ...others];
  });
  protected readonly hasWorks = computed(() => {
    const { worksVisibilityKey } = this.assetKind();
    const isUnknown = this.figures.isEmpty() && this.figures.state() === 'failed';
    return !worksVisibilityKey || isUnknown || isFlagSet(this.figures.value().at(0)?.[worksVisibilityKey]);
  });
  protected readonly viewLabels = computed(
    () => ({ roads: 'Dashboard', ...(this.hasWorks() && { works: 'Works' }) }) as Record<View, string>,
  );
  protected readonly visibleRoads = computed(() =>
    searchRows(this.roads.value(), this.search(), getRoadSearchTexts).map((road) => ({
      id: road.rd_id,
      road,
      figures: figuresOf(this.assetKind().roadFigureLabels, road),
    })),
  );
  private readonly worksByState = computed(() => groupWorksByState(this.workKind(), this.works.value()));
  protected readonly stateLabels = computed((): Record<WorkState, string> => {
    const { all, Inprogress, Repaired } = this.worksByState();
    const isKnown = !this.works.isEmpty() || this.works.state() === 'ready';
    const count = (works: readonly Work[]) => `[${isKnown ? works.length : '–'}]`;
    return {
      all: `All ${count(all)}`,
      Inprogress: `${this.assetKind().unfinishedLabel ?? 'Inprogress'} ${count(Inprogress)}`,
      Repaired: `Repaired ${count(Repaired)}`,
    };
  });
  protected readonly visibleWorks = computed(() =>
    searchRows(this.worksByState()[this.workState()], this.search(), getWorkSearchTexts),
  );

  protected readonly isFlagSet = isFlagSet;

  protected load() {
    const { assetKind, svm } = this.context();
    if (!svm) return;
    this.drafts.storeSvmName(svm);
    this.reload();
    if (!assetKind.optionList) return;
    const { rte, fieldKey, idKey, nameKey, failsSilently } = assetKind.optionList;
    this.api.load<OptionsByKey, Record<string, string>[]>(this.optionLists, rte, {
      convert: (rows) => ({
        [fieldKey]: (rows ?? []).map((row) => ({ id: row[idKey], name: row[nameKey] })),
      }),
      quiet: failsSilently,
      messageMs: 4000,
    });
  }

  private reload() {
    const post = { ...createAssetQuery(this.context()), rte: this.assetKind().rte };
    this.loadRoads();
    this.api.load(this.figures, 'wrkMnt/infra/card', { post, messageMs: 4000 });
    const [worksRoute, worksBody] = createWorkListRequest(this.context());
    this.api.load(this.works, worksRoute, { post: worksBody, messageMs: 4000 });
  }

  protected loadRoads() {
    const post = { ...createAssetQuery(this.context()), wrap: this.hidesEmptyRoads() ? 2 : 1 };
    this.api.load(this.roads, route`wrkMnt/roads/${this.assetKind().routes.roads}`, {
      post,
      messageMs: 4000,
    });
    this.roads.reload = () => this.load();
  }

  protected openRoad(road: Road) {
    return this.modals.open(RoadComponent, { context: this.context(), road });
  }

  protected openWork(work: Work) {
    return this.modals.open(WorkComponent, { context: this.context(), work });
  }

  /** Opens the figures by town, to choose another secretariat. */
  protected selectSecretariat() {
    const { rte, title } = this.assetKind();
    return this.screens.open('/kostelvimrodi/dashboard', { rte, txt: title });
  }

  protected planCapitalWork() {
    const { assetKind, ulb, svm } = this.context();
    return this.screens.open(`${this.url.split('?')[0]}/${assetKind.capitalWorkForm.path}`, {
      ulb,
      svm,
    } satisfies RoadArea);
  }
}
