import {
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import arrowUndo from '@icons/arrow-undo.svg';
import checkmark from '@icons/checkmark.svg';
import createOutline from '@icons/create-outline.svg';
import locationOutline from '@icons/location-outline.svg';
import pencil from '@icons/pencil.svg';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { LocationService } from '@app/providers/position/location.service';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { Modals } from '@app/ui/page/modals';
import { formatNumber } from '@app/ui/sums';
import { BoundaryRequest, BoundaryRow, NearbyRow } from './boundary.records';
import {
  Outline,
  areaOf,
  takesMoreLand,
  hasCrossingSides,
  isInside,
  centreOf,
  toOutline,
  perimeterOf,
  toPoints,
  parseOutline,
  roundCoordinates,
  snapToWalls,
  wallsOf,
  zoomFor,
} from './outline';

addIcons({ arrowUndo, checkmark, createOutline, locationOutline, pencil, trash });

const OVERLAP_MESSAGE = 'Boundary overlaps with existing boundaries. Please adjust your drawing.';
const UNCHECKED_NEIGHBOURS_QUESTION = [
  'Save it anyway?',
  "The neighbours' boundaries could not be loaded. This one may overlap them.",
  'Save',
] as const;
const CROSSING_SIDES_MESSAGE =
  'The sides of this boundary cross. Put its points in their order around the property.';
/** Within this time and distance, a second tap is part of a double tap. */
const DOUBLE_TAP_MS = 500;
const DOUBLE_TAP_PX = 24;
const NEIGHBOURHOOD_M = 100;
const CORNER_SIZE_PX = 20;
const TOO_FEW_POINTS_MESSAGE = 'Need at least 3 points to create a boundary';

/** The property's stored outline. Without one, `elmnt_id` is null and `plot` empty. */
interface StoredBoundary {
  elmnt_id: number | string | null;
  plot: Point[];
}

function toStoredBoundary(rows: BoundaryRow[] | null): StoredBoundary {
  const row = rows?.[0];
  return { elmnt_id: (row?.bndry_jsn && row.elmnt_id) || null, plot: parseOutline(row?.bndry_jsn) };
}

function describePlot(plot: Point[]): string {
  if (!plot.length) return 'No boundary';
  const { lat, lng } = centreOf(plot);
  return `Area: ${formatNumber(areaOf(plot))} sq.m, Location: ${lat.toFixed(5)}, ${lng.toFixed(5)}`;
}

/**
 * The screen for drawing a property's outline on a satellite map. New corners snap to the neighbours' walls.
 *
 * Open it by its address, with `apartmentId`, `lat` and `lng`, or as a modal that returns the saved outline:
 *
 *     modals.open<BoundaryDrawingComponent, Outline>(BoundaryDrawingComponent, { assessmentId, lat, lng })
 */
@Component({
  selector: 'app-boundary-drawing',
  imports: [UI_COMPONENTS],
  templateUrl: './boundary-drawing.component.html',
  styleUrl: './boundary-drawing.component.css',
})
export default class BoundaryDrawingComponent {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly locationService = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly map = viewChild(AreaMapComponent);

  readonly assessmentId = input<string>();
  readonly apartmentId = input<string>();
  readonly lat = input<number | string>();
  readonly lng = input<number | string>();
  /** The outline from the previous screen, used if the server refuses to send the stored one. */
  readonly existingBoundary = input<Outline | null>();

  protected readonly id = computed(() => this.assessmentId() ?? this.apartmentId());
  protected readonly propertyPoint = computed(() => pointOf({ lat: this.lat(), lng: this.lng() }));
  /** Where the map starts: at the property or, if unknown, at the user's location. */
  protected readonly startPoint = linkedSignal(this.propertyPoint);
  private nearbyBoundariesCentre?: Point;

  protected readonly storedBoundary = new Loadable<StoredBoundary | null>(null);
  protected readonly nearbyBoundaries = new Loadable<NearbyRow[]>([]);
  private readonly otherBoundaries = computed(() => {
    const own = this.storedBoundary.value()?.elmnt_id;
    const isOwn = ({ elmnt_id, asmnt_id }: NearbyRow) =>
      (own && `${elmnt_id}` === `${own}`) || (asmnt_id && `${asmnt_id}` === this.assessmentId());
    return this.nearbyBoundaries.value().filter((row) => !isOwn(row));
  });
  protected readonly neighbours = computed(() =>
    this.otherBoundaries()
      .map((row) => ({
        plot: parseOutline(row.bndry_jsn),
        name: row.elmnt_nm || (row.elmnt_id ? `ID: ${row.elmnt_id}` : ''),
      }))
      .filter(({ plot }) => plot.length),
  );
  protected readonly backgroundPlots = computed(() =>
    this.otherBoundaries()
      .map((row) => ({
        plot: parseOutline(row.coordinates),
        name: row.asmnt_nu ? `Assessment: ${row.asmnt_nu}` : '',
      }))
      .filter(({ plot }) => plot.length),
  );
  private readonly neighbourPlots = computed(() => this.neighbours().map(({ plot }) => plot));

  /** The finished outline. */
  protected readonly finishedPlot = signal<Point[]>([]);
  /** The corners of an unfinished outline. */
  protected readonly unfinishedPlot = signal<Point[]>([]);
  private lastTap?: { point: Point; time: number };
  /** Whether a tap on the map adds a corner. */
  protected readonly isDrawing = linkedSignal<readonly Point[], boolean>({
    source: this.unfinishedPlot,
    computation: (corners, before) => corners.length > 0 || !!before?.value,
  });
  /** Whether the user is drawing a new outline. */
  protected readonly isDrawingNew = computed(() => this.isDrawing() || this.unfinishedPlot().length > 0);
  protected readonly isEditing = signal(false);
  private readonly sharedBoundary: SharedRecord<StoredBoundary> = {
    seenVersion: () => this.storedBoundary.value() ?? undefined,
    reread: async (reader) => {
      const rows = await reader.get<BoundaryRow[]>(this.boundaryRoute());
      return rows === undefined ? undefined : toStoredBoundary(rows);
    },
    values: ({ plot }) => ({ plot: roundCoordinates(plot) }),
    describe: (_, { plot }) => describePlot(toPoints(plot as Outline)),
  };
  protected readonly draftForm = new DraftForm(
    () => `boundary ${this.assessmentId() ?? `of ${this.apartmentId()}`}`,
    { plot: this.finishedPlot, drawn: this.unfinishedPlot },
    {
      sharedRecord: () => this.sharedBoundary,
      additionalChangedKeys: () => (this.unfinishedPlot().length ? ['plot'] : []),
      describe: () => describePlot(this.visiblePlot()),
    },
  );

  private readonly visiblePlot = computed(() =>
    this.isDrawingNew() ? this.unfinishedPlot() : this.finishedPlot(),
  );
  /** Before the stored outline is loaded, saving might add a second one. */
  protected readonly canSave = computed(
    () =>
      !!this.storedBoundary.value() && Math.max(this.finishedPlot().length, this.unfinishedPlot().length) > 2,
  );
  protected readonly centre = computed(() => {
    const plot = this.visiblePlot();
    return plot.length ? centreOf(plot) : this.startPoint();
  });
  protected readonly movableCorners = computed(() =>
    this.isDrawingNew() || this.isEditing() ? this.visiblePlot() : [],
  );
  protected readonly overlapsNeighbour = computed(() => this.takesNeighbourLand(this.visiblePlot()));
  protected readonly area = computed(() => areaOf(this.visiblePlot()));
  protected readonly perimeter = computed(() => perimeterOf(this.visiblePlot()));
  protected readonly walls = computed(() =>
    this.visiblePlot().length > 2 ? wallsOf(this.visiblePlot()) : [],
  );
  protected readonly formatNumber = formatNumber;
  protected readonly zoomFor = zoomFor;
  protected readonly showsWalls = signal(false);
  protected readonly showsHelp = signal(true);

  constructor() {
    effect(() => {
      if (this.id()) untracked(() => this.load());
    });
    effect(() => {
      // Two quick taps may be two corners: they must not zoom the map.
      const zoom = this.map()?.openMap()?.map.doubleClickZoom;
      if (this.isDrawing()) zoom?.disable();
      else zoom?.enable();
    });
    effect(() => {
      const plot = parseOutline(this.existingBoundary());
      if (this.storedBoundary.isRefused())
        untracked(() => this.storedBoundary.setData({ elmnt_id: null, plot }));
    });
    effect(() => {
      const plot = this.storedBoundary.value()?.plot;
      if (plot) untracked(() => this.draftForm.fill({ plot }));
    });
    effect(() => {
      const plot = this.visiblePlot();
      const isFarAway =
        !this.nearbyBoundariesCentre ||
        distance(this.nearbyBoundariesCentre, centreOf(plot)) > NEIGHBOURHOOD_M;
      if (plot.length && isFarAway) untracked(() => this.loadNearby());
    });
  }

  private async load() {
    const own = this.loadStoredBoundary();
    if (!this.propertyPoint()) await own;
    if (!this.storedBoundary.value()?.plot.length) await this.loadNearby();
  }

  private loadStoredBoundary() {
    return this.api.load<StoredBoundary | null, BoundaryRow[]>(this.storedBoundary, this.boundaryRoute(), {
      failed: 'An error occurred while loading existing boundary data',
      quiet: true,
      convert: toStoredBoundary,
    });
  }

  private boundaryRoute() {
    return route`assessments/${this.id()!}/boundary`;
  }

  protected async loadNearby() {
    const middle = () => (this.visiblePlot().length ? centreOf(this.visiblePlot()) : undefined);
    if (!middle() && !this.propertyPoint())
      this.startPoint.set(await this.locationService.getLocationCoordinates());
    const centre = (this.nearbyBoundariesCentre = middle() ?? this.startPoint());
    if (!centre) return this.nearbyBoundaries.setData(undefined);
    await this.api.load(this.nearbyBoundaries, this.nearbyRoute(centre), {
      failed: 'An error occurred while loading nearby boundaries',
      quiet: true,
    });
  }

  private nearbyRoute({ lat, lng }: Point) {
    return route`assessments/nearby-polygons/${lat}/${lng}/${this.apartmentId() ?? this.id()}`;
  }

  private takesNeighbourLand(plot: Point[]) {
    return this.neighbourPlots().some((other) =>
      takesMoreLand(plot, other, this.storedBoundary.value()?.plot),
    );
  }

  private snapToNeighbours(point: Point): Point {
    return snapToWalls(point, this.neighbourPlots(), this.map()!.openMap()!.map.getZoom());
  }

  protected toggleDrawing() {
    if (!this.isDrawing()) {
      this.isEditing.set(false);
      this.unfinishedPlot.set([]);
      this.isDrawing.set(true);
      this.showMessage('Click on the map to start drawing boundary', 'news');
    } else if (!this.finishDrawing()) {
      this.isDrawing.set(false);
      this.showMessage(TOO_FEW_POINTS_MESSAGE);
    }
  }

  /** Finishes the outline. Returns false if it has fewer than three corners. */
  private finishDrawing(): boolean {
    if (this.unfinishedPlot().length < 3) return false;
    this.finishedPlot.set(this.unfinishedPlot());
    this.unfinishedPlot.set([]);
    this.isDrawing.set(false);
    return true;
  }

  /** Whether a tap hit an existing corner, or is the second half of a double tap. */
  private isAccidentalTap(tapped: Point): boolean {
    const { point: lastPoint, time } = this.lastTap ?? {};
    this.lastTap = { point: tapped, time: performance.now() };
    const isNear = (to: Point, px: number) => this.map()!.pixelsBetween(to, tapped) < px;
    return (
      (!!lastPoint && this.lastTap.time - time! < DOUBLE_TAP_MS && isNear(lastPoint, DOUBLE_TAP_PX)) ||
      this.unfinishedPlot().some((corner) => isNear(corner, CORNER_SIZE_PX / 2))
    );
  }

  protected addCorner(tapped: Point) {
    if (!this.isDrawing() || this.isAccidentalTap(tapped)) return;
    if (this.neighbourPlots().some((plot) => isInside(tapped, plot))) {
      this.showMessage('Cannot place points inside existing boundaries');
      return;
    }
    const point = this.snapToNeighbours(tapped);
    this.unfinishedPlot.update((all) => [...all, point]);
    if (this.overlapsNeighbour()) this.showMessage('Warning: Boundary overlaps with existing boundaries');
    else if (point !== tapped) this.showMessage('Point snapped to nearby boundary', 'news');
  }

  protected moveCorner(index: number, point: Point) {
    const movedPlot = this.visiblePlot().map((corner, i) =>
      i === index ? this.snapToNeighbours(point) : corner,
    );
    if (this.isDrawingNew()) this.unfinishedPlot.set(movedPlot);
    // If the outline overlaps already, allow any change: correcting it can take several steps.
    else if (!this.takesNeighbourLand(movedPlot) || this.overlapsNeighbour())
      this.finishedPlot.set(movedPlot);
    else this.showMessage('Cannot move point - would cause overlap with existing boundaries');
  }

  protected warnOfOverlap() {
    if (this.overlapsNeighbour()) this.showMessage('Warning: Boundary overlaps with existing boundaries');
  }

  protected undo() {
    if (!this.isDrawing()) return this.showMessage('Enable drawing mode first');
    if (!this.unfinishedPlot().length) return this.showMessage('No points to undo');
    this.unfinishedPlot.update((all) => all.slice(0, -1));
    this.showMessage('Last point removed', 'news');
  }

  protected clear() {
    this.finishedPlot.set([]);
    this.unfinishedPlot.set([]);
    this.isEditing.set(false);
    this.showMessage('Drawing cleared', 'news');
  }

  protected toggleEditing() {
    this.unfinishedPlot.set([]);
    this.isEditing.update((is) => !is);
    this.showMessage(
      this.isEditing()
        ? 'Editing mode enabled. Drag the points to adjust the boundary. Hold a point before you drag it.'
        : 'Editing mode disabled',
      'news',
    );
  }

  protected async save() {
    if (this.visiblePlot().length < 3) return this.showMessage(TOO_FEW_POINTS_MESSAGE);
    if (hasCrossingSides(this.visiblePlot())) return this.showMessage(CROSSING_SIDES_MESSAGE);
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedBoundary,
      newValues: { plot: roundCoordinates(this.visiblePlot()) },
      request: (now) => this.createRequest(now),
      onKeepTheirs: ({ plot }) => this.modals.close(plot),
      overlayText: 'Saving boundary...',
      done: 'Boundary saved successfully',
      refusalText: 'Error saving boundary: Failed to save boundary',
      failed: 'Error saving boundary: Unknown error',
    });
    if (saved) await this.modals.close(toOutline(this.visiblePlot()));
  }

  /** Returns undefined if the outline overlaps a neighbour's, or if the user cancels. */
  private async createRequest(now: StoredBoundary) {
    this.storedBoundary.value.set(now);
    // Load the neighbours' outlines again: a colleague may have drawn one meanwhile.
    const centre = centreOf(this.visiblePlot());
    const loadedRows = this.nearbyBoundaries.isKnown() ? this.nearbyBoundaries.value() : undefined;
    const reread = () =>
      this.api.createFreshReader().list(this.nearbyRoute(centre), { fallback: loadedRows });
    this.nearbyBoundaries.setData(await this.overlay.waitBeforeSending(reread, this.draftForm));
    if (this.overlapsNeighbour()) return this.showMessage(OVERLAP_MESSAGE, 'failure');
    if (
      this.nearbyBoundaries.state() !== 'ready' &&
      !(await this.messages.confirm(...UNCHECKED_NEIGHBOURS_QUESTION))
    )
      return undefined;
    this.finishDrawing();
    const post: BoundaryRequest = {
      boundary_coordinates: toOutline(this.finishedPlot()),
      boundary_area: this.area(),
      asmnt_id: this.assessmentId(),
      aprtmnt_id: this.apartmentId(),
      elmnt_id: now.elmnt_id,
    };
    return ['assessments/boundary', post] as const;
  }

  private showMessage(text: string, outcome?: 'news' | 'failure'): undefined {
    this.messages.toast(text, 3000, { outcome });
  }
}
