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
import { BLOCKS } from '@app/ui/blocks';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { Modals } from '@app/ui/page/modals';
import { formatNumber } from '@app/ui/sums';
import { BoundaryPost, BoundaryRow, NearbyRow } from './boundary.records';
import {
  Outline,
  areaOf,
  intrudes,
  isCrossed,
  isInside,
  middleOf,
  outlineOf,
  perimeterOf,
  pointsOf,
  readOutline,
  rounded,
  snapped,
  wallsOf,
  zoomFor,
} from './outline';

addIcons({ arrowUndo, checkmark, createOutline, locationOutline, pencil, trash });

const OVERLAPS = 'Boundary overlaps with existing boundaries. Please adjust your drawing.';
const UNTESTED = [
  'Save it anyway?',
  "The neighbours' boundaries could not be loaded. This one may overlap them.",
  'Save',
] as const;
const CROSSED = 'The sides of this boundary cross. Put its points in their order around the property.';
/** Within this time and distance, a second tap is part of a double tap. */
const DOUBLE_TAP_MS = 500;
const DOUBLE_TAP_PX = 24;
const NEIGHBOURHOOD_M = 100;
const DOT_PX = 20;
const TOO_FEW = 'Need at least 3 points to create a boundary';

/** The property's stored outline. Without one, `elmnt_id` is null and `plot` empty. */
interface OnRecord {
  elmnt_id: number | string | null;
  plot: Point[];
}

function recordedIn(rows: BoundaryRow[] | null): OnRecord {
  const row = rows?.[0];
  return { elmnt_id: (row?.bndry_jsn && row.elmnt_id) || null, plot: readOutline(row?.bndry_jsn) };
}

function describe(plot: Point[]): string {
  if (!plot.length) return 'No boundary';
  const { lat, lng } = middleOf(plot);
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
  imports: [BLOCKS],
  templateUrl: './boundary-drawing.component.html',
  styleUrl: './boundary-drawing.component.css',
})
export default class BoundaryDrawingComponent {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly location = inject(LocationService);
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
  protected readonly given = computed(() => pointOf({ lat: this.lat(), lng: this.lng() }));
  /** Where the map starts: at the property or, if unknown, at the user's location. */
  protected readonly start = linkedSignal(this.given);
  private nearbyCentre?: Point;

  protected readonly onRecord = new Loadable<OnRecord | null>(null);
  protected readonly nearby = new Loadable<NearbyRow[]>([]);
  private readonly others = computed(() => {
    const own = this.onRecord.value()?.elmnt_id;
    const isOwn = ({ elmnt_id, asmnt_id }: NearbyRow) =>
      (own && `${elmnt_id}` === `${own}`) || (asmnt_id && `${asmnt_id}` === this.assessmentId());
    return this.nearby.value().filter((row) => !isOwn(row));
  });
  protected readonly neighbours = computed(() =>
    this.others()
      .map((row) => ({
        plot: readOutline(row.bndry_jsn),
        name: row.elmnt_nm || (row.elmnt_id ? `ID: ${row.elmnt_id}` : ''),
      }))
      .filter(({ plot }) => plot.length),
  );
  protected readonly alsoShown = computed(() =>
    this.others()
      .map((row) => ({
        plot: readOutline(row.coordinates),
        name: row.asmnt_nu ? `Assessment: ${row.asmnt_nu}` : '',
      }))
      .filter(({ plot }) => plot.length),
  );
  private readonly plots = computed(() => this.neighbours().map(({ plot }) => plot));

  /** The finished outline. */
  protected readonly plot = signal<Point[]>([]);
  /** The corners of an unfinished outline. */
  protected readonly drawn = signal<Point[]>([]);
  private lastTap?: { at: Point; time: number };
  /** Whether a tap on the map adds a corner. */
  protected readonly isDrawing = linkedSignal<readonly Point[], boolean>({
    source: this.drawn,
    computation: (drawn, before) => drawn.length > 0 || !!before?.value,
  });
  /** Whether the user is drawing a new outline. */
  protected readonly isNew = computed(() => this.isDrawing() || this.drawn().length > 0);
  protected readonly isEditing = signal(false);
  private readonly shared: SharedRecord<OnRecord> = {
    seenVersion: () => this.onRecord.value() ?? undefined,
    read: async (reader) => {
      const rows = await reader.get<BoundaryRow[]>(this.boundaryRoute());
      return rows === undefined ? undefined : recordedIn(rows);
    },
    values: ({ plot }) => ({ plot: rounded(plot) }),
    describe: (_, { plot }) => describe(pointsOf(plot as Outline)),
  };
  protected readonly draftForm = new DraftForm(
    () => `boundary ${this.assessmentId() ?? `of ${this.apartmentId()}`}`,
    { plot: this.plot, drawn: this.drawn },
    {
      shared: () => this.shared,
      replaced: () => (this.drawn().length ? ['plot'] : []),
      describe: () => describe(this.shape()),
    },
  );

  private readonly shape = computed(() => (this.isNew() ? this.drawn() : this.plot()));
  /** Before the stored outline is loaded, saving might add a second one. */
  protected readonly maySave = computed(
    () => !!this.onRecord.value() && Math.max(this.plot().length, this.drawn().length) > 2,
  );
  protected readonly centre = computed(() => {
    const plot = this.shape();
    return plot.length ? middleOf(plot) : this.start();
  });
  protected readonly corners = computed(() => (this.isNew() || this.isEditing() ? this.shape() : []));
  protected readonly overlaps = computed(() => this.overlapsAny(this.shape()));
  protected readonly area = computed(() => areaOf(this.shape()));
  protected readonly perimeter = computed(() => perimeterOf(this.shape()));
  protected readonly walls = computed(() => (this.shape().length > 2 ? wallsOf(this.shape()) : []));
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
      const plot = readOutline(this.existingBoundary());
      if (this.onRecord.isRefused()) untracked(() => this.onRecord.setData({ elmnt_id: null, plot }));
    });
    effect(() => {
      const plot = this.onRecord.value()?.plot;
      if (plot) untracked(() => this.draftForm.fill({ plot }));
    });
    effect(() => {
      const plot = this.shape();
      const isFarAway = !this.nearbyCentre || distance(this.nearbyCentre, middleOf(plot)) > NEIGHBOURHOOD_M;
      if (plot.length && isFarAway) untracked(() => this.loadNearby());
    });
  }

  private async load() {
    const own = this.loadOwn();
    if (!this.given()) await own;
    if (!this.onRecord.value()?.plot.length) await this.loadNearby();
  }

  private loadOwn() {
    return this.api.load<OnRecord | null, BoundaryRow[]>(this.onRecord, this.boundaryRoute(), {
      failed: 'An error occurred while loading existing boundary data',
      quiet: true,
      convert: recordedIn,
    });
  }

  private boundaryRoute() {
    return route`assessments/${this.id()!}/boundary`;
  }

  protected async loadNearby() {
    const middle = () => (this.shape().length ? middleOf(this.shape()) : undefined);
    if (!middle() && !this.given()) this.start.set(await this.location.getLocationCoordinates());
    const place = (this.nearbyCentre = middle() ?? this.start());
    if (!place) return this.nearby.setData(undefined);
    await this.api.load(this.nearby, this.nearbyRoute(place), {
      failed: 'An error occurred while loading nearby boundaries',
      quiet: true,
    });
  }

  private nearbyRoute({ lat, lng }: Point) {
    return route`assessments/nearby-polygons/${lat}/${lng}/${this.apartmentId() ?? this.id()}`;
  }

  private overlapsAny(plot: Point[]) {
    return this.plots().some((other) => intrudes(plot, other, this.onRecord.value()?.plot));
  }

  private snap(point: Point): Point {
    return snapped(point, this.plots(), this.map()!.openMap()!.map.getZoom());
  }

  protected toggleDrawing() {
    if (!this.isDrawing()) {
      this.isEditing.set(false);
      this.drawn.set([]);
      this.isDrawing.set(true);
      this.say('Click on the map to start drawing boundary', 'news');
    } else if (!this.commit()) {
      this.isDrawing.set(false);
      this.say(TOO_FEW);
    }
  }

  /** Finishes the outline. Returns false if it has fewer than three corners. */
  private commit(): boolean {
    if (this.drawn().length < 3) return false;
    this.plot.set(this.drawn());
    this.drawn.set([]);
    this.isDrawing.set(false);
    return true;
  }

  /** Whether a tap hit an existing corner, or is the second half of a double tap. */
  private isIgnored(tapped: Point): boolean {
    const { at, time } = this.lastTap ?? {};
    this.lastTap = { at: tapped, time: performance.now() };
    const isNear = (to: Point, px: number) => this.map()!.apart(to, tapped) < px;
    return (
      (!!at && this.lastTap.time - time! < DOUBLE_TAP_MS && isNear(at, DOUBLE_TAP_PX)) ||
      this.drawn().some((corner) => isNear(corner, DOT_PX / 2))
    );
  }

  protected add(tapped: Point) {
    if (!this.isDrawing() || this.isIgnored(tapped)) return;
    if (this.plots().some((plot) => isInside(tapped, plot))) {
      this.say('Cannot place points inside existing boundaries');
      return;
    }
    const point = this.snap(tapped);
    this.drawn.update((all) => [...all, point]);
    if (this.overlaps()) this.say('Warning: Boundary overlaps with existing boundaries');
    else if (point !== tapped) this.say('Point snapped to nearby boundary', 'news');
  }

  protected move(index: number, to: Point) {
    const moved = this.shape().map((corner, i) => (i === index ? this.snap(to) : corner));
    if (this.isNew()) this.drawn.set(moved);
    // If the outline overlaps already, allow any change: correcting it can take several steps.
    else if (!this.overlapsAny(moved) || this.overlaps()) this.plot.set(moved);
    else this.say('Cannot move point - would cause overlap with existing boundaries');
  }

  protected moved() {
    if (this.overlaps()) this.say('Warning: Boundary overlaps with existing boundaries');
  }

  protected undo() {
    if (!this.isDrawing()) return this.say('Enable drawing mode first');
    if (!this.drawn().length) return this.say('No points to undo');
    this.drawn.update((all) => all.slice(0, -1));
    this.say('Last point removed', 'news');
  }

  protected clear() {
    this.plot.set([]);
    this.drawn.set([]);
    this.isEditing.set(false);
    this.say('Drawing cleared', 'news');
  }

  protected toggleEditing() {
    this.drawn.set([]);
    this.isEditing.update((is) => !is);
    this.say(
      this.isEditing()
        ? 'Editing mode enabled. Drag the points to adjust the boundary. Hold a point before you drag it.'
        : 'Editing mode disabled',
      'news',
    );
  }

  protected async save() {
    if (this.shape().length < 3) return this.say(TOO_FEW);
    if (isCrossed(this.shape())) return this.say(CROSSED);
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.shared,
      newValues: { plot: rounded(this.shape()) },
      request: (now) => this.request(now),
      onKeepTheirs: ({ plot }) => this.modals.close(plot),
      overlayText: 'Saving boundary...',
      done: 'Boundary saved successfully',
      refusedWithoutReason: 'Error saving boundary: Failed to save boundary',
      failed: 'Error saving boundary: Unknown error',
    });
    if (saved) await this.modals.close(outlineOf(this.shape()));
  }

  /** Returns undefined if the outline overlaps a neighbour's, or if the user cancels. */
  private async request(now: OnRecord) {
    this.onRecord.value.set(now);
    // Load the neighbours' outlines again: a colleague may have drawn one meanwhile.
    const place = middleOf(this.shape());
    const known = this.nearby.isKnown() ? this.nearby.value() : undefined;
    const reread = () => this.api.freshReader().list(this.nearbyRoute(place), { or: known });
    this.nearby.setData(await this.overlay.beforeSending(reread, this.draftForm));
    if (this.overlaps()) return this.say(OVERLAPS, 'failure');
    if (this.nearby.state() !== 'ready' && !(await this.messages.confirm(...UNTESTED))) return undefined;
    this.commit();
    const post: BoundaryPost = {
      boundary_coordinates: outlineOf(this.plot()),
      boundary_area: this.area(),
      asmnt_id: this.assessmentId(),
      aprtmnt_id: this.apartmentId(),
      elmnt_id: now.elmnt_id,
    };
    return ['assessments/boundary', post] as const;
  }

  private say(text: string, outcome?: 'news' | 'failure'): undefined {
    this.messages.toast(text, 3000, { outcome });
  }
}
