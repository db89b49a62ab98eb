import { Signal, computed, inject } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { Point } from '@app/providers/position/point';
import { Values, isBlank } from '@app/ui/fields/fields';
import { Photos } from '../photos/photos';
import { PhotoSlot, RecordForm, photoSlotsOf } from './record-form';

/** The photos that a `RecordForm` asks for, and their locations. */
export class FormPhotos {
  private readonly messages = inject(Messages);
  readonly album = computed(() => {
    const { photos } = this.form();
    return photos && 'limit' in photos ? photos : undefined;
  });
  private readonly allSlots = computed(() => photoSlotsOf(this.form()));
  private readonly visibleSlots = computed(() =>
    this.allSlots().filter(({ isVisible }) => !isVisible || isVisible(this.record())),
  );
  readonly captions = computed(() => this.visibleSlots().map(({ caption }) => caption));
  readonly requiredCaptions = computed(() =>
    this.visibleSlots().flatMap(({ caption, required }) => (required ? caption : [])),
  );
  readonly photos = new Photos({
    limit: () => (this.allSlots().length ? undefined : (this.album()?.limit ?? 0)),
    tooManyMessage: () => this.album()?.tooManyMessage,
    sendsPhotosInline: () => this.form().sendsPhotosInline,
    toastTexts: () => ({
      photoTaken: this.form().texts?.photoTaken,
      uploaded: this.form().photoTexts?.uploadedMessage,
      uploadFailed: this.form().photoTexts?.uploadFailedTexts,
    }),
    savesLocation: () => this.allSlots().some(({ lat }) => lat),
    attachesFailedPhotos: () => this.form().attachesFailedPhoto,
    isOptional: () => !this.album()?.required && !this.visibleSlots().some(({ required }) => required),
  });
  readonly asksForPhotos = computed(() => !!this.album() || this.visibleSlots().length > 0);
  /** Error texts about missing photos. */
  readonly missingPhotoTexts = computed(() => {
    const album = this.album();
    const texts = this.visibleSlots().map(
      ({ caption, required }) => this.photos.findBySlot(caption) || required,
    );
    if (album) texts.push(this.photos.all().length ? undefined : album.required);
    return [...new Set(texts.filter((it) => typeof it === 'string'))];
  });
  /** Photos that the form no longer asks for, because the user has changed an answer. */
  readonly photosNoLongerNeeded = computed(() =>
    this.photos.all().filter((photo) => !this.captions().includes(photo.data().slot ?? '')),
  );
  /** Keys of the values that new photos replace in the record, such as `['photo', 'lat', 'lng']`. */
  readonly replacedPhotoKeys = computed(() => {
    const album = this.album();
    if (album) return this.photos.all().length ? [album.key] : [];
    const slotsWithPhoto = this.visibleSlots().filter(({ caption }) => this.photos.findBySlot(caption));
    return slotsWithPhoto
      .flatMap(({ photo, lat, lng }) => [photo, lat, lng])
      .filter((key) => key !== undefined);
  });
  /** Captions of the photos that the user has taken. */
  readonly captionsOfNewPhotos = computed(() => [
    ...new Set(this.photos.newPhotos().map((photo) => photo.data().slot || this.album()?.label)),
  ]);
  readonly isLocating = computed(() => this.photos.all().some((photo) => photo.isLocating()));
  readonly latestLocation = computed(
    () =>
      this.photos
        .all()
        .findLast((photo) => photo.data().at)
        ?.data().at,
  );
  /** Locations that the photos add to the record. */
  readonly photoLocations = computed(() => {
    const locations = new Map<string, { caption: string; point?: Point }>();
    for (const photo of this.photos.all()) {
      const { slot, at } = photo.data();
      const { lat, caption = '' } = this.visibleSlots().find((it) => it.caption === slot) ?? {};
      if (lat) locations.set(lat, { caption, point: at ?? locations.get(lat)?.point });
    }
    return [...locations].map(([latKey, location]) => ({ latKey, ...location }));
  });
  readonly hasSeveralLocations = computed(
    () => new Set(this.visibleSlots().flatMap(({ lat }) => lat ?? [])).size > 1,
  );

  constructor(
    private readonly form: Signal<RecordForm>,
    private readonly record: Signal<Values>,
  ) {}

  /** Waits until all photos are uploaded. If it returns undefined, send nothing: the user has been told why. */
  async prepareToSend(): Promise<Values | undefined> {
    const album = this.album();
    const { convertPhoto = ({ url }) => url } = this.form();
    const photos = await this.photos.prepareToSend(album ? undefined : this.captions());
    if (photos && album) return { [album.key]: photos.map(convertPhoto) };
    const isRemoved = ({ sendsRemoval, caption }: PhotoSlot) =>
      sendsRemoval && this.photos.removedSlots.has(caption);
    const removedPhotos: Values = Object.fromEntries(
      this.visibleSlots().flatMap((it) => (isRemoved(it) ? [[it.photo, '']] : [])),
    );
    return photos?.reduce((all, photo) => {
      const slot = this.visibleSlots().find(({ caption }) => caption === photo.slot)!;
      return { ...all, [slot.photo]: convertPhoto(photo), ...this.locationOf(slot, photo.at) };
    }, removedPhotos);
  }

  /** Returns where the photo was taken; `{}` if the user has moved the pin on the map. */
  private locationOf({ lat, lng }: PhotoSlot, point?: Point): Values {
    const initialRecord = this.form().record ?? {};
    if (!point || !lat || !lng || this.record()[lat] !== initialRecord[lat]) return {};
    return { [lat]: point.lat, [lng]: point.lng };
  }

  /** If a photo has no location, asks the user whether to send the record anyway. */
  async confirmMissingLocations(record: Values) {
    const missing = this.photoLocations().filter(({ latKey, point }) => !point && isBlank(record[latKey]));
    if (!missing.length) return true;
    const photos = missing.map(({ caption }) => caption).join(', ');
    const why = `No location was found for: ${photos}. To try again, take the photo again.`;
    return this.messages.confirm('Send it without its location?', why, 'Send without');
  }
}
