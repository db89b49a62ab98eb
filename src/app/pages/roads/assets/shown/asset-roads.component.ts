import { Component, computed, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { isSet } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Drafts } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { Choices, Values } from '@app/ui/fields/fields';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { PlaceLineComponent } from '@app/pages/roads/place-line.component';
import { RoadsOf, textsOfRoad, textsOfWork } from '@app/pages/roads/roads.records';
import { WorksComponent } from '@app/pages/roads/works.component';
import { worksOf } from './forms';
import { AssetKind, AssetScope, WorkPart, ownerOf } from './asset-kind';
import { Road, Row, Work } from './asset.records';
import { RoadComponent } from './road.component';
import { WorkComponent } from './work.component';
import { KINDS, WorkKind, worksBy } from './works';

type View = 'roads' | 'works';
type State = keyof ReturnType<typeof worksBy>;

/** Returns a colour for repairs in progress (`p_wr_ct`) and completed ones (`c_wr_ct`). */
const toneOf = (key: string): Figure['tone'] => {
  if (key.endsWith('p_wr_ct')) return 'secondary';
  return key.endsWith('c_wr_ct') ? 'success' : undefined;
};

const figuresOf = (labels: Readonly<Record<string, string>>, row: Row | undefined): Figure[] =>
  Object.entries(labels).map(([key, label]) => {
    const value = row && ((row[key] as number) || 0);
    return { label, value, tone: value ? toneOf(key) : undefined };
  });

/** A secretariat's assets of one kind: a tab with the roads, and one with the works. */
@Component({
  selector: 'app-asset-roads',
  imports: [BLOCKS, PlaceLineComponent, WorksComponent],
  templateUrl: './asset-roads.component.html',
  styleUrl: './asset-roads.component.css',
})
export default class AssetRoadsComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly inUse = inject(CurrentSecretariat);
  private readonly drafts = inject(Drafts);
  private readonly workplace = inject(Session).workplace;
  private readonly address = inject(Router).url;

  readonly assets = input.required<AssetKind>();

  private readonly opened = openedRecord<RoadsOf>();
  protected readonly scope = computed((): AssetScope => {
    const { ulb = this.workplace(), svm = this.inUse.svm() ?? undefined } = this.opened() ?? {};
    const { lists, left, part, api, works } = this;
    return { its: this.assets(), ulb, svm, works, api, lists, left, part, renew: () => this.renew() };
  });

  protected readonly view = rememberedChoice<View>(() => 'roads');
  protected readonly search = rememberedChoice(() => '');
  protected readonly having = rememberedChoice(() => false);
  protected readonly kind = rememberedChoice<WorkKind>(() => 'All');
  protected readonly state = rememberedChoice<State>(() => 'all');

  private readonly lists = new Loadable<Choices>({});
  private readonly left = signal<Values>({});
  private readonly part = signal<WorkPart>('details');
  protected readonly figures = new Loadable<Row[]>([]);
  protected readonly roads = new Loadable<Road[]>([]);
  protected readonly works = new Loadable<Work[]>([]);

  protected readonly kinds = KINDS;
  protected readonly total = computed(() => {
    const emptyRow = this.figures.state() === 'ready' ? {} : undefined;
    const [first, ...others] = figuresOf(this.assets().figures, this.figures.value().at(0) ?? emptyRow);
    return [{ ...first, groupHeading: this.assets().title }, ...others];
  });
  protected readonly hasWorks = computed(() => {
    const { worksIf } = this.assets();
    const isUnknown = this.figures.isEmpty() && this.figures.state() === 'failed';
    return !worksIf || isUnknown || isSet(this.figures.value().at(0)?.[worksIf]);
  });
  protected readonly views = computed(
    () => ({ roads: 'Dashboard', ...(this.hasWorks() && { works: 'Works' }) }) as Record<View, string>,
  );
  protected readonly shownRoads = computed(() =>
    matching(this.roads.value(), this.search(), textsOfRoad).map((road) => ({
      id: road.rd_id,
      road,
      figures: figuresOf(this.assets().roadFigures, road),
    })),
  );
  private readonly byState = computed(() => worksBy(this.kind(), this.works.value()));
  protected readonly states = computed((): Record<State, string> => {
    const { all, Inprogress, Repaired } = this.byState();
    const isKnown = !this.works.isEmpty() || this.works.state() === 'ready';
    const count = (works: readonly Work[]) => `[${isKnown ? works.length : '–'}]`;
    return {
      all: `All ${count(all)}`,
      Inprogress: `${this.assets().going ?? 'Inprogress'} ${count(Inprogress)}`,
      Repaired: `Repaired ${count(Repaired)}`,
    };
  });
  protected readonly shownWorks = computed(() =>
    matching(this.byState()[this.state()], this.search(), textsOfWork),
  );

  protected readonly isSet = isSet;

  protected load() {
    const { its: config, svm } = this.scope();
    if (!svm) return;
    this.drafts.nameSvm(svm);
    this.renew();
    if (!config.list) return;
    const { rte, key, id, name, silent } = config.list;
    this.api.load<Choices, Record<string, string>[]>(this.lists, rte, {
      convert: (rows) => ({ [key]: (rows ?? []).map((row) => ({ id: row[id], name: row[name] })) }),
      quiet: silent,
      ms: 4000,
    });
  }

  private renew() {
    const post = { ...ownerOf(this.scope()), rte: this.assets().rte };
    this.loadRoads();
    this.api.load(this.figures, 'wrkMnt/infra/card', { post, ms: 4000 });
    const [worksRoute, worksBody] = worksOf(this.scope());
    this.api.load(this.works, worksRoute, { post: worksBody, ms: 4000 });
  }

  protected loadRoads() {
    const post = { ...ownerOf(this.scope()), wrap: this.having() ? 2 : 1 };
    this.api.load(this.roads, route`wrkMnt/roads/${this.assets().routes.roads}`, { post, ms: 4000 });
    this.roads.reload = () => this.load();
  }

  protected openRoad(road: Road) {
    return this.modals.open(RoadComponent, { scope: this.scope(), road });
  }

  protected openWork(work: Work) {
    return this.modals.open(WorkComponent, { scope: this.scope(), work });
  }

  /** Opens the figures by town, to choose another secretariat. */
  protected choose() {
    const { rte, title } = this.assets();
    return this.screens.open('/kostelvimrodi/dashboard', { rte, txt: title });
  }

  protected plan() {
    const { its: config, ulb, svm } = this.scope();
    return this.screens.open(`${this.address.split('?')[0]}/${config.work.path}`, {
      ulb,
      svm,
    } satisfies RoadsOf);
  }
}
