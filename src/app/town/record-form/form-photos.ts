import { Signal, computed, inject } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { Point } from '@app/providers/position/point';
import { Values, isNothing } from '@app/ui/fields/fields';
import { Photos } from '../photos/photos';
import { PhotoSlot, RecordForm, slotsOf } from './record-form';

/** The photos that a `RecordForm` asks for, and their locations. */
export class FormPhotos {
  private readonly messages = inject(Messages);
  readonly album = computed(() => {
    const { photos } = this.form();
    return photos && 'limit' in photos ? photos : undefined;
  });
  private readonly allSlots = computed(() => slotsOf(this.form()));
  private readonly slots = computed(() =>
    this.allSlots().filter(({ isVisible }) => !isVisible || isVisible(this.record())),
  );
  readonly captions = computed(() => this.slots().map(({ caption }) => caption));
  readonly needed = computed(() =>
    this.slots().flatMap(({ caption, required }) => (required ? caption : [])),
  );
  readonly taken = new Photos({
    limit: () => (this.allSlots().length ? undefined : (this.album()?.limit ?? 0)),
    full: () => this.album()?.tooManyMessage,
    inline: () => this.form().sendsPhotosInline,
    texts: () => ({
      taken: this.form().texts?.photoTaken,
      stored: this.form().photoTexts?.storedValues,
      lost: this.form().photoTexts?.lost,
    }),
    located: () => this.allSlots().some(({ lat }) => lat),
    carried: () => this.form().attachesFailedPhoto,
    optional: () => !this.album()?.required && !this.slots().some(({ required }) => required),
  });
  readonly isAsked = computed(() => !!this.album() || this.slots().length > 0);
  /** Error texts about missing photos. */
  readonly missing = computed(() => {
    const album = this.album();
    const texts = this.slots().map(({ caption, required }) => this.taken.named(caption) || required);
    if (album) texts.push(this.taken.all().length ? undefined : album.required);
    return [...new Set(texts.filter((it) => typeof it === 'string'))];
  });
  /** Photos that the form no longer asks for, because the user has changed an answer. */
  readonly others = computed(() =>
    this.taken.all().filter((photo) => !this.captions().includes(photo.data().slot ?? '')),
  );
  /** Keys of the values that new photos replace in the record, such as `['photo', 'lat', 'lng']`. */
  readonly replaced = computed(() => {
    const album = this.album();
    if (album) return this.taken.all().length ? [album.photos] : [];
    const slots = this.slots().filter(({ caption }) => this.taken.named(caption));
    return slots.flatMap(({ photo, lat, lng }) => [photo, lat, lng]).filter((key) => key !== undefined);
  });
  /** Captions of the photos that the user has taken. */
  readonly names = computed(() => [
    ...new Set(this.taken.added().map((photo) => photo.data().slot || this.album()?.label)),
  ]);
  readonly isPlacing = computed(() => this.taken.all().some((photo) => photo.placing()));
  readonly lastPlace = computed(
    () =>
      this.taken
        .all()
        .findLast((photo) => photo.data().at)
        ?.data().at,
  );
  /** Locations that the photos add to the record. */
  readonly spots = computed(() => {
    const spots = new Map<string, { caption: string; at?: Point }>();
    for (const photo of this.taken.all()) {
      const { slot, at } = photo.data();
      const { lat, caption = '' } = this.slots().find((it) => it.caption === slot) ?? {};
      if (lat) spots.set(lat, { caption, at: at ?? spots.get(lat)?.at });
    }
    return [...spots].map(([lat, spot]) => ({ lat, ...spot }));
  });
  readonly hasSeveralSpots = computed(() => new Set(this.slots().flatMap(({ lat }) => lat ?? [])).size > 1);

  constructor(
    private readonly form: Signal<RecordForm>,
    private readonly record: Signal<Values>,
  ) {}

  /** Waits until all photos are uploaded. If it returns undefined, send nothing: the user has been told why. */
  async readyToSend(): Promise<Values | undefined> {
    const album = this.album();
    const { convertPhoto = ({ url }) => url } = this.form();
    const taken = await this.taken.readyToSend(album ? undefined : this.captions());
    if (taken && album) return { [album.photos]: taken.map(convertPhoto) };
    const isRemoved = ({ sendsRemoval, caption }: PhotoSlot) =>
      sendsRemoval && this.taken.removed.has(caption);
    const removed: Values = Object.fromEntries(
      this.slots().flatMap((it) => (isRemoved(it) ? [[it.photo, '']] : [])),
    );
    return taken?.reduce((all, photo) => {
      const slot = this.slots().find(({ caption }) => caption === photo.slot)!;
      return { ...all, [slot.photo]: convertPhoto(photo), ...this.locationOf(slot, photo.at) };
    }, removed);
  }

  /** Returns where the photo was taken; `{}` if the user has moved the pin on the map. */
  private locationOf({ lat, lng }: PhotoSlot, at?: Point): Values {
    const before = this.form().record ?? {};
    if (!at || !lat || !lng || this.record()[lat] !== before[lat]) return {};
    return { [lat]: at.lat, [lng]: at.lng };
  }

  /** If a photo has no location, asks the user whether to send the record anyway. */
  async mayLackPlaces(record: Values) {
    const unlocated = this.spots().filter(({ lat, at }) => !at && isNothing(record[lat]));
    if (!unlocated.length) return true;
    const photos = unlocated.map(({ caption }) => caption).join(', ');
    const why = `No location was found for: ${photos}. To try again, take the photo again.`;
    return this.messages.confirm('Send it without its location?', why, 'Send without');
  }
}
