import { Component, OnInit, computed, inject, input, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { Point, pointOf } from '@app/providers/point';
import { Screens } from '@app/providers/screens';
import { Choices, Values } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoFieldComponent } from '../photos/photo-field.component';
import { Photos } from '../photos/photos';
import { RecordForm } from './record-form';

/**
 * Asks for a record with its photos and places, and sends it. Over another screen it hands back what was
 * saved; at an address of its own it leads back.
 */
@Component({
  selector: 'app-record-form',
  imports: [
    AreaMapComponent,
    FieldsComponent,
    IonButton,
    IonFooter,
    LabelRowsComponent,
    PageComponent,
    PhotoFieldComponent,
    PinComponent,
  ],
  templateUrl: './record-form.component.html',
  styles: `
    /* At an address of its own it stands inside the screen. */
    :host:not(.ion-page) {
      display: contents;
    }
    app-area-map {
      height: 35vh;
      margin-bottom: 8px;
    }
    p {
      margin: 8px 16px;
      color: var(--app-ink-soft);
    }
  `,
})
export class RecordFormComponent implements OnInit {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  readonly of = input.required<RecordForm>();
  /** The options that the server lists for its fields. */
  readonly lists = input<Loaded<Choices>>();
  readonly back = input<string>();

  protected readonly record = signal<Values>({});
  protected readonly photos: Photos;
  protected readonly entry: Entry;

  protected readonly about = computed(() => this.of().about?.(this.record()) ?? []);
  protected readonly captions = computed(() => this.of().photos?.map(({ caption }) => caption) ?? []);
  protected readonly places = computed(() =>
    this.of().places?.map((place) => ({
      ...place,
      at: pointOf({ lat: this.record()[place.lat], lng: this.record()[place.lng] }),
    })),
  );
  /** Where the last photo was taken. */
  protected readonly here = computed(
    () =>
      this.photos
        .all()
        .findLast((photo) => photo.data().at)
        ?.data().at,
  );
  private readonly fields = viewChild(FieldsComponent);
  private readonly page = viewChild.required(PageComponent);

  constructor() {
    const form = this.of;
    this.photos = new Photos({
      get located() {
        return form().photos?.some(({ lat }) => lat);
      },
    });
    this.entry = new Entry(() => form().name, { record: this.record, photos: this.photos });
  }

  ngOnInit() {
    this.entry.fill({ record: this.of().record ?? {} });
  }

  protected move({ lat, lng }: { lat: string; lng: string }, to: Point) {
    this.record.update((record) => ({ ...record, [lat]: to.lat, [lng]: to.lng }));
  }

  protected async save() {
    const { missing, request, done, ms = 4000, repeats } = this.of();
    const photos = await this.photosTaken();
    if (!photos) return;
    const fields = this.fields();
    const typed = fields ? fields.complete() : this.record();
    const why = missing?.({ ...this.record(), ...photos });
    this.messages.toast(why, 4000);
    if (!typed || why) return;
    const record = { ...typed, ...photos };
    const [rte, body] = request(record);
    const failed = 'This could not be saved.';
    if (!(await this.ask.send(rte, body, { from: this.entry, failed, done, ms }))) return;
    if (repeats) {
      this.entry.begin();
      await this.page().toTop();
    } else if (this.back()) {
      await this.screens.navigateBack(this.back()!);
    } else {
      await this.modals.close(record);
    }
  }

  /** What the record keeps of them; undefined when one isn't uploaded yet, and the user knows it. */
  private async photosTaken(): Promise<Values | undefined> {
    const taken = await this.photos.settled();
    const { photos: slots, record: before = {} } = this.of();
    // A pin that the user has moved stays where it is.
    const isMoved = (lat: string) => this.record()[lat] !== before[lat];
    return taken?.reduce((all, { slot, url, at }) => {
      const { photo, lat, lng } = slots!.find(({ caption }) => caption === slot)!;
      const place = at && lat && lng && !isMoved(lat) && { [lat]: at.lat, [lng]: at.lng };
      return { ...all, [photo]: url, ...place };
    }, {});
  }
}
