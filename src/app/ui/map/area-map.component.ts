import {
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterNextRender,
  afterRenderEffect,
  booleanAttribute,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import type { FeatureGroup, FitBoundsOptions, LatLng, LatLngBounds, Map, Popup, TileLayer } from 'leaflet';
import { environment } from '@environment';
import { NetworkCheckService } from '@app/providers/network-check.service';
import { Point } from '@app/providers/position/point';
import { keepApart } from './keep-apart';
import { shareDrags } from './share-drags';

export type Leaflet = typeof import('leaflet');

/** The map, its library, and the layers that the app has added to it. */
interface Sheet {
  leaflet: Leaflet;
  map: Map;
  drawn: FeatureGroup;
  tiles: TileLayer;
}

/** The whole state, which the map shows until something is drawn on it. */
const INITIAL_VIEW = { lat: 16, lng: 80, zoom: 6 };

/** The highest zoom level for which street map tiles exist. Beyond it, these tiles are enlarged. */
const MAX_STREET_ZOOM = 18;

/** Pixels between the outermost points and the edges of the map: room for pins, their names and the zoom buttons. */
const MARGIN = { paddingTopLeft: [72, 64], paddingBottomRight: [72, 40] } satisfies FitBoundsOptions;

/**
 * Converts a location of the map library to a `Point`. `wrap()` corrects the longitude, which exceeds 180° after the
 * user has scrolled around the world.
 */
export function pointAt(place: LatLng): Point {
  const { lat, lng } = place.wrap();
  return { lat, lng };
}

function reloadMissingTiles(map: HTMLElement) {
  const missing = map.querySelectorAll<HTMLImageElement>('.leaflet-tile:not(.leaflet-tile-loaded)');
  for (const tile of missing) tile.src = `${tile.src}`;
}

/** A pin's text is this many pixels narrower than the map, so that its frame and some of the map fit beside it. */
const POPUP_MARGIN = 60;

/**
 * Limits the text of a pin to the width of the map, and moves the map so that the whole text is visible. `autoPan` is
 * switched off again afterwards: otherwise the map library would also move the map whenever the pin moves.
 */
function reveal(popup: Popup, map: Map) {
  popup.options.maxWidth = Math.min(300, map.getSize().x - POPUP_MARGIN);
  popup.options.autoPan = true;
  popup.update();
  popup.options.autoPan = false;
}

/**
 * A map that fills its parent element. Its content says what to draw:
 *
 *     <app-area-map [subject]="tree()"><app-pin text="Tree" [at]="place" /></app-area-map>
 *
 * Besides `app-pin` there are `app-dot`, `app-line`, `app-circle` and `app-label`, all based on `MapLayer`.
 *
 * The map chooses its centre and zoom level once, as soon as there is something to show. From then on only the user
 * moves it, until `subject` changes. With a `walker`, the map follows that person until the user moves it.
 */
@Component({
  selector: 'app-area-map',
  imports: [IonButton],
  template: `
    @if (hasFailed()) {
      <p role="alert">
        The map could not be loaded.
        <ion-button fill="outline" (click)="open()">Try Again</ion-button>
      </p>
    }
  `,
  styleUrl: './area-map.component.css',
  encapsulation: ViewEncapsulation.None,
  host: {
    role: 'region',
    '[attr.aria-label]': 'label()',
    // Otherwise a drag on the map would also move the bottom sheet around it, or open the side menu.
    '(touchstart)': '$event.stopPropagation()',
    '(mousedown)': '$event.stopPropagation()',
    '(keydown.enter)': 'tapMiddle($event)',
    '(keydown.escape)': 'closeText($event)',
  },
})
export class AreaMapComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The location in the middle of the map at first. Default: the map shows everything that is drawn on it. */
  readonly centre = input<Point>();
  /** Zoom level at first: 3 shows a continent, 18 a house. Without a `centre`, it may be lower, to show everything. */
  readonly zoom = input(18);
  /** Highest zoom level that the user can choose: 18 shows a house, 20 its door. */
  readonly nearest = input(18);
  /** Whether to show satellite pictures instead of a street map. */
  readonly satellite = input(false, { transform: booleanAttribute });
  /**
   * Location of a person who is walking. With a `centre`, the map keeps them in its middle. Without one, it zooms so
   * that everything drawn on it stays visible.
   */
  readonly walker = input<Point>();
  /** Whether the map follows the `walker`. False after the user has moved the map; set it to true to follow again. */
  readonly follows = model(true);
  /** The record or list that the map shows. When it changes, the map chooses its centre and zoom level again. */
  readonly subject = input<unknown>();
  readonly label = input('Map');
  /** Emits the location of a tap on the map, but not on a pin. With a keyboard, Enter taps the middle of the map. */
  readonly tapped = output<Point>();

  /** The open map; undefined until the map library has loaded. */
  readonly sheet = signal<Sheet | undefined>(undefined);

  private readonly isVisible = signal(false);
  /** Counts how often a layer was added, moved or removed. Effects read it to run again after each change. */
  private readonly layerChanges = signal(0);
  private readonly isViewChosen = linkedSignal({ source: this.subject, computation: () => false });
  /** The zoom level, and the area for which pins are drawn: three times as wide and high as the visible one. */
  private readonly view = signal<{ around: LatLngBounds; zoom: number } | undefined>(undefined);

  /** Whether the map library could not be loaded. */
  protected readonly hasFailed = signal(false);
  private readonly destroyRef = inject(DestroyRef);
  private readonly network = inject(NetworkCheckService);

  constructor() {
    afterNextRender(() => this.open());

    afterRenderEffect(() => {
      const sheet = this.sheet();
      this.layerChanges();
      if (!sheet || !this.isVisible() || this.isViewChosen()) return;
      this.isViewChosen.set(this.chooseView(sheet));
      // Load the map's pictures only now that the right area is chosen. Earlier ones would never be seen.
      sheet.tiles.addTo(sheet.map);
    });

    afterRenderEffect(() => {
      this.layerChanges();
      if (this.view() && this.isVisible()) keepApart(this.element);
    });

    afterRenderEffect(() => {
      const walker = this.walker();
      const sheet = this.sheet();
      if (!sheet || !walker || !this.isViewChosen() || !this.follows()) return;
      if (this.centre()) sheet.map.panTo(walker);
      else this.chooseView(sheet);
    });
  }

  protected async open() {
    this.hasFailed.set(false);
    const leaflet = await import('leaflet').then(
      (library) => library.default,
      () => undefined,
    );
    if (this.destroyRef.destroyed) return;
    if (!leaflet) return this.hasFailed.set(true);
    // A touch focuses the map. If the page scrolled to it then, the tap would hit another location.
    this.element.focus = () => HTMLElement.prototype.focus.call(this.element, { preventScroll: true });
    const map = leaflet.map(this.element, {
      attributionControl: false,
      zoomControl: false,
      minZoom: 3,
      maxZoom: this.nearest(),
    });
    map.on('moveend', () => this.view.set({ around: map.getBounds().pad(1), zoom: map.getZoom() }));
    map.setView(INITIAL_VIEW, INITIAL_VIEW.zoom);
    map.on('popupopen', ({ popup }) => reveal(popup, map));
    map.on('dragstart', () => this.walker() && this.follows.set(false));
    // Uses the pointer's location: for a tap on a pin, the event's `latlng` is the location of the pin.
    map.on('click', ({ originalEvent: tap }) => this.tapped.emit(pointAt(map.mouseEventToLatLng(tap))));
    leaflet.control.zoom({ position: 'bottomright' }).addTo(map);
    const maxZoom = this.nearest();
    const [address, maxNativeZoom] = this.satellite()
      ? [environment.satellite, maxZoom]
      : [environment.tiles, MAX_STREET_ZOOM];
    const tiles = leaflet.tileLayer(address, { maxZoom, maxNativeZoom, subdomains: '0123' });
    if (environment.tileCredit && !this.satellite())
      leaflet.control
        .attribution({ position: 'bottomleft', prefix: false })
        .addAttribution(environment.tileCredit)
        .addTo(map);
    const drawn = leaflet.featureGroup().addTo(map);
    drawn.on('layeradd layerremove move', () => this.layerChanges.update((count) => count + 1));
    const sizeObserver = new ResizeObserver(() => {
      map.invalidateSize();
      // If the map fills only a part of the screen, the mouse wheel scrolls the screen and doesn't zoom the map.
      const page = this.element.closest('ion-content');
      const isPartOfPage = !!page && this.element.offsetHeight < page.offsetHeight * 0.9;
      map.scrollWheelZoom[isPartOfPage ? 'disable' : 'enable']();
      this.isVisible.set(!!this.element.offsetHeight);
    });
    sizeObserver.observe(this.element);
    const networkSubscription = this.network.networkStatus.subscribe(
      (isOnline) => isOnline && reloadMissingTiles(this.element),
    );
    const gone = new AbortController();
    shareDrags(this.element, gone.signal);
    this.destroyRef.onDestroy(() => {
      sizeObserver.disconnect();
      networkSubscription.unsubscribe();
      gone.abort();
      // Cancels a running zoom animation: it would throw an error once the map is removed.
      Object.assign(map, { _animatingZoom: false });
      map.remove();
    });
    this.sheet.set({ leaflet, map, drawn, tiles });
  }

  /**
   * Whether to draw a pin or label at this location: only if it is in the visible area or near it.
   *
   * A map without a `centre` first draws all of them, because its first view has to show them all.
   */
  reaches(place: Point): boolean {
    return this.isViewChosen() ? this.view()!.around.contains(place) : !this.centre();
  }

  /** Returns the distance between two locations on the screen, in pixels. */
  apart(a: Point, b: Point): number {
    const { map } = this.sheet()!;
    const { zoom } = this.view()!;
    return map.project(a, zoom).distanceTo(map.project(b, zoom));
  }

  /** Chooses what the map shows. Returns false if there is no `centre` and nothing is drawn yet. */
  private chooseView({ leaflet, map, drawn }: Sheet): boolean {
    const centre = this.centre();
    const bounds = drawn.getBounds();
    if (centre) map.setView(centre, this.zoom(), { animate: false });
    else if (bounds.isValid()) map.fitBounds(bounds, { maxZoom: this.zoom(), animate: false, ...MARGIN });
    else return false;
    map.eachLayer((layer) => layer instanceof leaflet.Popup && reveal(layer, map));
    return true;
  }

  /** Closes the text of a pin. Stops the Escape key's event, which would also close the modal around the map. */
  protected closeText(event: Event) {
    if (!this.element.querySelector('.leaflet-popup')) return;
    event.stopPropagation();
    this.sheet()!.map.closePopup();
  }

  protected tapMiddle({ target }: Event) {
    if (target === this.element) this.tapped.emit(pointAt(this.sheet()!.map.getCenter()));
  }
}
