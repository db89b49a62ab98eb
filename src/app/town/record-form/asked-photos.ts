import { Signal, computed, inject } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { Point } from '@app/providers/position/point';
import { Values, isNothing } from '@app/ui/fields/fields';
import { Photos } from '../photos/photos';
import { PhotoSlot, RecordForm, slotsOf } from './record-form';

/** The photos that a form asks for, and the places that they bring into its record. */
export class AskedPhotos {
  private readonly messages = inject(Messages);
  /** Several photos of one thing, in place of named ones. */
  readonly album = computed(() => {
    const { photos } = this.form();
    return photos && 'limit' in photos ? photos : undefined;
  });
  private readonly named = computed(() => slotsOf(this.form()));
  private readonly slots = computed(() => this.named().filter(({ when }) => !when || when(this.record())));
  readonly captions = computed(() => this.slots().map(({ caption }) => caption));
  /** Those that the record can't be sent without. */
  readonly needed = computed(() =>
    this.slots().flatMap(({ caption, required }) => (required ? caption : [])),
  );
  readonly taken = new Photos({
    limit: () => (this.named().length ? undefined : (this.album()?.limit ?? 0)),
    full: () => this.album()?.full,
    inline: () => this.form().inline,
    texts: () => ({
      taken: this.form().texts?.photo,
      stored: this.form().photoWords?.stored,
      lost: this.form().photoWords?.lost,
    }),
    located: () => this.named().some(({ lat }) => lat),
    carried: () => this.form().carriesPhoto,
    optional: () => !this.album()?.required && !this.slots().some(({ required }) => required),
  });
  readonly isAsked = computed(() => !!this.album() || this.slots().length > 0);
  /** What is said of those that the record can't be sent without. */
  readonly missing = computed(() => {
    const album = this.album();
    const texts = this.slots().map(({ caption, required }) => this.taken.named(caption) || required);
    if (album) texts.push(this.taken.all().length ? undefined : album.required);
    return [...new Set(texts.filter((it) => typeof it === 'string'))];
  });
  /** Those that the record has no place for any more. */
  readonly others = computed(() =>
    this.taken.all().filter((photo) => !this.captions().includes(photo.data().slot ?? '')),
  );
  /** What the record keeps in other words once they are sent. */
  readonly replaced = computed(() => {
    const album = this.album();
    if (album) return this.taken.all().length ? [album.photos] : [];
    const slots = this.slots().filter(({ caption }) => this.taken.named(caption));
    return slots.flatMap(({ photo, lat, lng }) => [photo, lat, lng]).filter((key) => key !== undefined);
  });
  /** What the photos are called that the user has taken. */
  readonly names = computed(() => [
    ...new Set(this.taken.added().map((photo) => photo.data().slot || this.album()?.label)),
  ]);
  readonly isPlacing = computed(() => this.taken.all().some((photo) => photo.placing()));
  /** Where the last photo was taken. */
  readonly lastPlace = computed(
    () =>
      this.taken
        .all()
        .findLast((photo) => photo.data().at)
        ?.data().at,
  );
  /** The same for each place that the record has: the last photo of it counts. */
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

  /** What the record keeps of them; undefined when one isn't uploaded yet, and the user knows it. */
  async settled(): Promise<Values | undefined> {
    const album = this.album();
    const { photoAs = ({ url }) => url } = this.form();
    const taken = await this.taken.settled(album ? undefined : this.captions());
    if (taken && album) return { [album.photos]: taken.map(photoAs) };
    const isGone = ({ isToldGone, caption }: PhotoSlot) => isToldGone && this.taken.removed.has(caption);
    const gone: Values = Object.fromEntries(
      this.slots().flatMap((it) => (isGone(it) ? [[it.photo, '']] : [])),
    );
    return taken?.reduce((all, photo) => {
      const slot = this.slots().find(({ caption }) => caption === photo.slot)!;
      return { ...all, [slot.photo]: photoAs(photo), ...this.placeOf(slot, photo.at) };
    }, gone);
  }

  /** Where the photo was taken; a pin that the user has moved stays where it is. */
  private placeOf({ lat, lng }: PhotoSlot, at?: Point): Values {
    const before = this.form().record ?? {};
    if (!at || !lat || !lng || this.record()[lat] !== before[lat]) return {};
    return { [lat]: at.lat, [lng]: at.lng };
  }

  /** Whether the user sends a record without a place that a photo should have brought. */
  async mayLackPlaces(record: Values) {
    // A colleague's photo keeps the place that the server has of it.
    const lost = this.spots().filter(({ lat, at }) => !at && isNothing(record[lat]));
    if (!lost.length) return true;
    const photos = lost.map(({ caption }) => caption).join(', ');
    const why = `No location was found for: ${photos}. To try again, take the photo again.`;
    return this.messages.confirm('Send it without its location?', why, 'Send without');
  }
}
