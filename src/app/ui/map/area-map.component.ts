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
import { keepTextsApart } from './keep-apart';
import { handleDrags } from './handle-drags';

export type Leaflet = typeof import('leaflet');

/** The open map, with its library and layers. */
interface OpenMap {
  leaflet: Leaflet;
  map: Map;
  layers: FeatureGroup;
  tiles: TileLayer;
}

/** Shows the whole state until something is drawn on the map. */
const INITIAL_VIEW = { lat: 16, lng: 80, zoom: 6 };

/** Beyond this zoom level, the tiles of the street map are enlarged. */
const MAX_STREET_ZOOM = 18;

/** Pixels between the outermost points and the map's edges, as room for pins and buttons. */
const VIEW_MARGIN = { paddingTopLeft: [72, 64], paddingBottomRight: [72, 40] } satisfies FitBoundsOptions;

/** Converts a location of the map library. `wrap()` keeps the longitude between -180° and 180°. */
export function toPoint(location: LatLng): Point {
  const { lat, lng } = location.wrap();
  return { lat, lng };
}

function reloadMissingTiles(map: HTMLElement) {
  const missing = map.querySelectorAll<HTMLImageElement>('.leaflet-tile:not(.leaflet-tile-loaded)');
  for (const tile of missing) tile.src = `${tile.src}`;
}

/** A pin's text is at least this many pixels narrower than the map. */
const POPUP_MARGIN = 60;

/** Moves the map once, so that a pin's whole text is visible. */
function showWholePopup(popup: Popup, map: Map) {
  popup.options.maxWidth = Math.min(300, map.getSize().x - POPUP_MARGIN);
  popup.options.autoPan = true;
  popup.update();
  popup.options.autoPan = false;
}

/**
 * A map that fills its parent element. Its content says what to draw:
 *
 *     <app-area-map [subject]="tree()"><app-pin text="Tree" [point]="tree()" /></app-area-map>
 *
 * Besides `app-pin` there are `app-dot`, `app-line`, `app-circle` and `app-label`.
 *
 * The map chooses its centre and zoom level once. After that only the user moves it, until `subject` changes.
 * If there is a `walker`, the map follows that person.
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
    // A drag on the map must not move the bottom sheet or open the side menu.
    '(touchstart)': '$event.stopPropagation()',
    '(mousedown)': '$event.stopPropagation()',
    '(keydown.enter)': 'tapCentre($event)',
    '(keydown.escape)': 'closePopup($event)',
  },
})
export class AreaMapComponent {
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The initial centre. Default: the map shows everything drawn on it. */
  readonly centre = input<Point>();
  /** Highest initial zoom level: 3 shows a continent, 18 a house. */
  readonly zoom = input(18);
  /** Highest zoom level that the user can choose. */
  readonly maxZoom = input(18);
  readonly satellite = input(false, { transform: booleanAttribute });
  /** Location of a walking person. The map follows them or, without a `centre`, keeps everything in view. */
  readonly walker = input<Point>();
  /** Whether the map follows the walking person. Becomes false when the user moves the map. */
  readonly followsWalker = model(true);
  /** The record or list on the map. When it changes, the map chooses its centre again. */
  readonly subject = input<unknown>();
  readonly label = input('Map');
  /** Emits the tapped location. The Enter key taps the middle of the map. */
  readonly tapped = output<Point>();

  /** Undefined until the map library has loaded. */
  readonly openMap = signal<OpenMap | undefined>(undefined);

  private readonly isVisible = signal(false);
  private readonly layerChangeCount = signal(0);
  private readonly isViewChosen = linkedSignal({ source: this.subject, computation: () => false });
  /** Pins are only drawn inside `drawnBounds`: the visible one and its surroundings. */
  private readonly view = signal<{ drawnBounds: LatLngBounds; zoom: number } | undefined>(undefined);

  protected readonly hasFailed = signal(false);
  private readonly destroyRef = inject(DestroyRef);
  private readonly network = inject(NetworkCheckService);

  constructor() {
    afterNextRender(() => this.open());

    afterRenderEffect(() => {
      const openMap = this.openMap();
      this.layerChangeCount();
      if (!openMap || !this.isVisible() || this.isViewChosen()) return;
      this.isViewChosen.set(this.chooseView(openMap));
      // The map shows the right area now. So start to load its pictures.
      openMap.tiles.addTo(openMap.map);
    });

    afterRenderEffect(() => {
      this.layerChangeCount();
      if (this.view() && this.isVisible()) keepTextsApart(this.hostElement);
    });

    afterRenderEffect(() => {
      const walker = this.walker();
      const openMap = this.openMap();
      if (!openMap || !walker || !this.isViewChosen() || !this.followsWalker()) return;
      if (this.centre()) openMap.map.panTo(walker);
      else this.chooseView(openMap);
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
    // A touch focuses the map. Don't scroll the page then: the map would move away from the finger.
    this.hostElement.focus = () =>
      HTMLElement.prototype.focus.call(this.hostElement, { preventScroll: true });
    const map = leaflet.map(this.hostElement, {
      attributionControl: false,
      zoomControl: false,
      minZoom: 3,
      maxZoom: this.maxZoom(),
    });
    map.on('moveend', () => this.view.set({ drawnBounds: map.getBounds().pad(1), zoom: map.getZoom() }));
    map.setView(INITIAL_VIEW, INITIAL_VIEW.zoom);
    map.on('popupopen', ({ popup }) => showWholePopup(popup, map));
    map.on('dragstart', () => this.walker() && this.followsWalker.set(false));
    // Don't use the event's `latlng`: after a tap on a pin, it is the pin's location.
    map.on('click', ({ originalEvent: tap }) => this.tapped.emit(toPoint(map.mouseEventToLatLng(tap))));
    leaflet.control.zoom({ position: 'bottomright' }).addTo(map);
    const maxZoom = this.maxZoom();
    const [address, maxNativeZoom] = this.satellite()
      ? [environment.satellite, maxZoom]
      : [environment.tiles, MAX_STREET_ZOOM];
    const tiles = leaflet.tileLayer(address, { maxZoom, maxNativeZoom, subdomains: '0123' });
    if (environment.tileCredit && !this.satellite())
      leaflet.control
        .attribution({ position: 'bottomleft', prefix: false })
        .addAttribution(environment.tileCredit)
        .addTo(map);
    const layers = leaflet.featureGroup().addTo(map);
    layers.on('layeradd layerremove move', () => this.layerChangeCount.update((count) => count + 1));
    const sizeObserver = new ResizeObserver(() => {
      map.invalidateSize();
      // On a small map, the mouse wheel scrolls the page instead of zooming.
      const page = this.hostElement.closest('ion-content');
      const isPartOfPage = !!page && this.hostElement.offsetHeight < page.offsetHeight * 0.9;
      map.scrollWheelZoom[isPartOfPage ? 'disable' : 'enable']();
      this.isVisible.set(!!this.hostElement.offsetHeight);
    });
    sizeObserver.observe(this.hostElement);
    const networkSubscription = this.network.networkStatus.subscribe(
      (isOnline) => isOnline && reloadMissingTiles(this.hostElement),
    );
    const abortController = new AbortController();
    handleDrags(this.hostElement, abortController.signal);
    this.destroyRef.onDestroy(() => {
      sizeObserver.disconnect();
      networkSubscription.unsubscribe();
      abortController.abort();
      // A running zoom animation would throw an error once the map is removed.
      Object.assign(map, { _animatingZoom: false });
      map.remove();
    });
    this.openMap.set({ leaflet, map, layers, tiles });
  }

  /** Whether to draw a pin at this location. Pins far outside the visible area are left out. */
  isInDrawnArea(point: Point): boolean {
    return this.isViewChosen() ? this.view()!.drawnBounds.contains(point) : !this.centre();
  }

  /** Returns the distance between two locations on the screen, in pixels. */
  pixelsBetween(a: Point, b: Point): number {
    const { map } = this.openMap()!;
    const { zoom } = this.view()!;
    return map.project(a, zoom).distanceTo(map.project(b, zoom));
  }

  private chooseView({ leaflet, map, layers }: OpenMap): boolean {
    const centre = this.centre();
    const bounds = layers.getBounds();
    if (centre) map.setView(centre, this.zoom(), { animate: false });
    else if (bounds.isValid())
      map.fitBounds(bounds, { maxZoom: this.zoom(), animate: false, ...VIEW_MARGIN });
    else return false;
    map.eachLayer((layer) => layer instanceof leaflet.Popup && showWholePopup(layer, map));
    return true;
  }

  /** Closes a pin's text, but not the modal around the map. */
  protected closePopup(event: Event) {
    if (!this.hostElement.querySelector('.leaflet-popup')) return;
    event.stopPropagation();
    this.openMap()!.map.closePopup();
  }

  protected tapCentre({ target }: Event) {
    if (target === this.hostElement) this.tapped.emit(toPoint(this.openMap()!.map.getCenter()));
  }
}
