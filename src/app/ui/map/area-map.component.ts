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

interface Sheet {
  leaflet: Leaflet;
  map: Map;
  drawn: FeatureGroup;
  tiles: TileLayer;
}

/** The state, from afar: what a map shows that has nothing to show. */
const AFAR = { lat: 16, lng: 80, zoom: 6 };

/** Up to here a street map has pictures of its own; nearer they are enlarged. */
const NEAREST_STREETS = 18;

/** Room for pins, which reach up, for their names around them, and on the right for the buttons. */
const MARGIN = { paddingTopLeft: [72, 64], paddingBottomRight: [72, 40] } satisfies FitBoundsOptions;

/** Without the turns around the world that led there. */
export function pointAt(place: LatLng): Point {
  const { lat, lng } = place.wrap();
  return { lat, lng };
}

/** Asks again for the pictures that haven't come. */
function renewTiles(map: HTMLElement) {
  const missing = map.querySelectorAll<HTMLImageElement>('.leaflet-tile:not(.leaflet-tile-loaded)');
  for (const tile of missing) tile.src = `${tile.src}`;
}

/** What stands around a text: its frame, and some of the map. */
const AROUND_TEXT = 60;

/**
 * Makes room for an open text, which is no wider than the map. By itself the library would also do so whenever a pin
 * moves.
 */
function reveal(text: Popup, map: Map) {
  text.options.maxWidth = Math.min(300, map.getSize().x - AROUND_TEXT);
  text.options.autoPan = true;
  text.update();
  text.options.autoPan = false;
}

/**
 * A map that fills its space. What is drawn on it stands between its tags: pins, dots, lines, circles, labels.
 * Its view is chosen once, as soon as there is something to show; from then on it is the user's. One that
 * follows somebody goes along until the user moves it.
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
    // A sheet or a swipe back around the map would take its drags for their own.
    '(touchstart)': '$event.stopPropagation()',
    '(mousedown)': '$event.stopPropagation()',
    '(keydown.enter)': 'tapMiddle($event)',
    '(keydown.escape)': 'closeText($event)',
  },
})
export class AreaMapComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Where the view starts. Without a centre it holds all that is drawn. */
  readonly centre = input<Point>();
  /** How near the view starts at most: 3 the continent, 18 the house. */
  readonly zoom = input(18);
  /** How near the user can come: 18 the house, 20 its door. */
  readonly nearest = input(18);
  /** Pictures from above instead of a street map. */
  readonly satellite = input(false, { transform: booleanAttribute });
  /** Who walks there; the map keeps them in its middle, and without a centre all that is drawn in sight. */
  readonly walker = input<Point>();
  /** Whether it still does. Off once the user moves the map; set it to bring the walker back. */
  readonly follows = model(true);
  /** The record or list that the map is about. With another one the view starts anew. */
  readonly subject = input<unknown>();
  readonly label = input('Map');
  /** Where the map was tapped, beside its pins. From the keyboard, Enter taps its middle. */
  readonly tapped = output<Point>();

  /** The map, once its library has come. */
  readonly sheet = signal<Sheet | undefined>(undefined);

  private readonly isVisible = signal(false);
  /** How often something came, moved or went. */
  private readonly changes = signal(0);
  private readonly isChosen = linkedSignal({ source: this.subject, computation: () => false });
  /** What is in sight, with as much on each side of it, and from how near. */
  private readonly sight = signal<{ around: LatLngBounds; zoom: number } | undefined>(undefined);

  /** Whether that hasn't come. */
  protected readonly hasFailed = signal(false);
  private readonly life = inject(DestroyRef);
  private readonly network = inject(NetworkCheckService);

  constructor() {
    afterNextRender(() => this.open());

    afterRenderEffect(() => {
      const sheet = this.sheet();
      this.changes();
      if (!sheet || !this.isVisible() || this.isChosen()) return;
      this.isChosen.set(this.chooseView(sheet));
      // Not before: nobody sees the pictures of an earlier view.
      sheet.tiles.addTo(sheet.map);
    });

    afterRenderEffect(() => {
      this.changes();
      if (this.sight() && this.isVisible()) keepApart(this.element);
    });

    afterRenderEffect(() => {
      const walker = this.walker();
      const sheet = this.sheet();
      if (!sheet || !walker || !this.isChosen() || !this.follows()) return;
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
    if (this.life.destroyed) return;
    if (!leaflet) return this.hasFailed.set(true);
    // A map takes the focus as it is touched: if the page scrolled then, another place would be tapped.
    this.element.focus = () => HTMLElement.prototype.focus.call(this.element, { preventScroll: true });
    const map = leaflet.map(this.element, {
      attributionControl: false,
      zoomControl: false,
      minZoom: 3,
      maxZoom: this.nearest(),
    });
    map.on('moveend', () => this.sight.set({ around: map.getBounds().pad(1), zoom: map.getZoom() }));
    map.setView(AFAR, AFAR.zoom);
    map.on('popupopen', ({ popup }) => reveal(popup, map));
    map.on('dragstart', () => this.walker() && this.follows.set(false));
    // On a pin, the event would tell the pin's own place.
    map.on('click', ({ originalEvent: at }) => this.tapped.emit(pointAt(map.mouseEventToLatLng(at))));
    leaflet.control.zoom({ position: 'bottomright' }).addTo(map);
    const maxZoom = this.nearest();
    const [address, maxNativeZoom] = this.satellite()
      ? [environment.satellite, maxZoom]
      : [environment.tiles, NEAREST_STREETS];
    const tiles = leaflet.tileLayer(address, { maxZoom, maxNativeZoom, subdomains: '0123' });
    if (environment.tileCredit && !this.satellite())
      leaflet.control
        .attribution({ position: 'bottomleft', prefix: false })
        .addAttribution(environment.tileCredit)
        .addTo(map);
    const drawn = leaflet.featureGroup().addTo(map);
    drawn.on('layeradd layerremove move', () => this.changes.update((count) => count + 1));
    const resized = new ResizeObserver(() => {
      map.invalidateSize();
      // Over a map that is only a part of its page, the wheel scrolls that.
      const page = this.element.closest('ion-content');
      const isPart = !!page && this.element.offsetHeight < page.offsetHeight * 0.9;
      map.scrollWheelZoom[isPart ? 'disable' : 'enable']();
      this.isVisible.set(!!this.element.offsetHeight);
    });
    resized.observe(this.element);
    const connected = this.network.networkStatus.subscribe((isBack) => isBack && renewTiles(this.element));
    const gone = new AbortController();
    shareDrags(this.element, gone.signal);
    this.life.onDestroy(() => {
      resized.disconnect();
      connected.unsubscribe();
      gone.abort();
      // A zoom that still runs would look for its map.
      Object.assign(map, { _animatingZoom: false });
      map.remove();
    });
    this.sheet.set({ leaflet, map, drawn, tiles });
  }

  /** Whether something small is worth drawing there. A view that is still to be chosen may have to hold it. */
  reaches(place: Point): boolean {
    return this.isChosen() ? this.sight()!.around.contains(place) : !this.centre();
  }

  /** How far apart two places are on the screen, in pixels. */
  apart(a: Point, b: Point): number {
    const { map } = this.sheet()!;
    const { zoom } = this.sight()!;
    return map.project(a, zoom).distanceTo(map.project(b, zoom));
  }

  /** Whether there is something to show. */
  private chooseView({ leaflet, map, drawn }: Sheet): boolean {
    const centre = this.centre();
    const bounds = drawn.getBounds();
    if (centre) map.setView(centre, this.zoom(), { animate: false });
    else if (bounds.isValid()) map.fitBounds(bounds, { maxZoom: this.zoom(), animate: false, ...MARGIN });
    else return false;
    map.eachLayer((layer) => layer instanceof leaflet.Popup && reveal(layer, map));
    return true;
  }

  /** Else the key would close the window that the map stands in. */
  protected closeText(event: Event) {
    if (!this.element.querySelector('.leaflet-popup')) return;
    event.stopPropagation();
    this.sheet()!.map.closePopup();
  }

  protected tapMiddle({ target }: Event) {
    if (target === this.element) this.tapped.emit(pointAt(this.sheet()!.map.getCenter()));
  }
}
