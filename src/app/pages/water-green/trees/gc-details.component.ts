import { Component, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from '@app/providers/icons';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import closeCircle from '@icons/close-circle.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/messages';
import { namesAny, sameId } from '@app/providers/same';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/forms/entry';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { pointOf } from '@app/providers/position/point';
import { Screens, opened } from '@app/providers/screens/screens';
import { Whereabouts } from '@app/providers/position/whereabouts';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { GcTreePoint } from './trees.records';

addIcons({ checkmarkCircle, closeCircle });

/** Beside the status: whether a tree stands there. */
const STANDS = { name: 'checkmark-circle', color: 'success' };
const NONE = { name: 'close-circle', color: 'danger' };

/** One surveyed point. Where no tree stands yet, one can be added. */
@Component({
  selector: 'app-gc-details',
  imports: [
    AreaMapComponent,
    EmptyStateComponent,
    IonButton,
    LabelRowsComponent,
    LineComponent,
    PageComponent,
    PhotoFieldComponent,
    PhotoStripComponent,
    PinComponent,
  ],
  template: `
    <app-page heading="Tree Details" back="/green-coverage/add" [entry]="entry">
      @if (point(); as point) {
        @if (point.tree_in === 2) {
          <ion-button
            class="app-next"
            expand="block"
            [fill]="adds() ? 'outline' : 'solid'"
            [attr.aria-expanded]="adds()"
            (click)="adds.set(!adds())"
            >Add Plant</ion-button
          >
          @if (adds()) {
            <h2 class="app-heading">Plant Photo</h2>
            <app-photo-field [photos]="photos" [words]="{ take: 'Tap to Add Photo', change: '' }" />
            @if (hasPhoto()) {
              <ion-button class="app-next" expand="block" (click)="submit()">Submit Update</ion-button>
            }
          }
        }
        <div class="map">
          <app-area-map [nearest]="20" [subject]="point" [walker]="walker()" [zoom]="20">
            @if (at(); as at) {
              <app-pin
                picture="assets/img/tree.png"
                [at]="at"
                [size]="30"
                [text]="point.rd_nm + '\\nTree Status: ' + (point.tree_tx ?? '')"
              />
              @if (walker(); as walker) {
                <app-line [through]="[walker, at]" />
                <app-pin text="Your current location" [at]="walker" [size]="30" />
              }
            }
          </app-area-map>
        </div>
        <h2 class="app-heading">Tree Information</h2>
        <app-label-rows [rows]="rows()" />
        @if (point.img_url_tx; as url) {
          <app-photo-strip [photos]="[{ url }]" />
        }
      } @else {
        <app-empty-state text="Tree data not available." />
      }
    </app-page>
  `,
  styles: `
    .map {
      height: min(280px, 38vh);
    }
  `,
})
export class GcDetailsComponent {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly followed = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);

  protected readonly point = opened<'/green-coverage/details'>();
  protected readonly at = computed(() => pointOf(this.point()));
  protected readonly walker = this.followed.at;
  protected readonly rows = computed((): LabelRow[] => {
    const point = this.point();
    if (!point) return [];
    return [
      ['Road Name', point.rd_nm],
      ['Status', point.tree_tx, point.tree_in === 1 ? STANDS : NONE],
      ['Added On', point.i_ts_grid],
      ...(point.u_ts_grid ? [['Updated On', point.u_ts_grid] as const] : []),
      ['Position', `${point.lat}, ${point.lng}`],
    ];
  });

  protected readonly photos = new Photos({ limit: 1 });
  protected readonly hasPhoto = computed(() => this.photos.all().length > 0);
  /** Whether the photo is in sight: one that comes back is. */
  protected readonly adds = linkedSignal<boolean, boolean>({
    source: this.hasPhoto,
    computation: (hasPhoto, before) => hasPhoto || !!before?.value,
  });
  private readonly here = new Whereabouts(() => (this.point()?.tree_in === 2 ? 'following' : undefined));
  private readonly list = () => ['rivo/greenCoverage/trees/list', this.point()?.road] as const;
  private readonly rowIn = (points: readonly GcTreePoint[] | null) =>
    points?.find(({ cvrge_id }) => sameId(cvrge_id, this.point()?.cvrge_id));
  protected readonly entry = new Entry(
    () => `plant at ${this.point()?.cvrge_id}`,
    { photos: this.photos, here: this.here },
    {
      look: (looks) =>
        looks.forChange<GcTreePoint[]>(this.list, (points, { photos }) => {
          const row = this.rowIn(points);
          return row && namesAny(row, photos);
        }),
    },
  );

  constructor() {
    // A tree that stands there needs no photo any more.
    effect(() => {
      if (!this.point() || this.point()?.tree_in === 2 || !this.entry.unsaved()) return;
      untracked(() => {
        this.messages.toast('A tree was planted here meanwhile', 4000, { outcome: 'success' });
        this.entry.close();
      });
    });
  }

  protected async submit() {
    const photos = await this.photos.settled();
    if (!photos) return this.here.stay();
    if (!photos.length) return this.messages.toast('Please add a photo first', 4000);
    const at = await this.here.required('Please check your location');
    if (!at || !(await this.isOpen(photos[0].url))) return;
    const body = {
      cvrge_id: this.point()!.cvrge_id,
      imge_url_tx: photos[0].url,
      lat: at.lat,
      lng: at.lng,
    };
    const saved = await this.ask.send('rivo/greenCoverage/trees/update', body, {
      from: this.entry,
      done: 'Tree updated successfully',
      failed: 'Error updating tree',
      unexplained: 'Failed to update tree',
      ms: 4000,
    });
    if (saved) await this.screens.navigateBack('/green-coverage/add');
  }

  /** Whether nobody else has planted a tree there, or the user's photo and place shall replace theirs. */
  private async isOpen(photo: string) {
    const [rte, post] = this.list();
    const points = await this.cover.before(
      () => this.ask.list<GcTreePoint>(rte, { post, quiet: true }),
      this.entry,
    );
    const now = points && this.rowIn(points);
    if (!now) {
      const why = points ? 'This was deleted meanwhile.' : 'The tree could not be read. Try again.';
      this.messages.toast(why, 4000, { outcome: 'failure' });
      return false;
    }
    if (now.tree_in !== 1 || namesAny(now, [photo, ...(this.entry.doubt()?.photos ?? [])])) return true;
    const text = 'A tree was planted here meanwhile.';
    const isMine = await this.messages.confirm(
      'A colleague has changed this, too',
      text,
      'Save mine',
      'Keep theirs',
    );
    if (isMine === false) {
      this.entry.close();
      await this.screens.navigateBack('/green-coverage/add');
    }
    return !!isMine;
  }
}
