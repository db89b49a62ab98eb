import { Values, isBlank } from '@app/ui/fields/fields';
import { FormPhotos } from './form-photos';
import { RecordForm } from './record-form';

/** Returns the message for an empty form; undefined if the form isn't empty. */
export function emptyFormMessage(
  { fields = [], movablePins = [], findIncompleteReason }: RecordForm,
  record: Values,
  photos: FormPhotos,
): string | undefined {
  const keys = [...fields.map(({ key }) => key), ...movablePins.map(({ lat }) => lat)];
  if (photos.photos.all().length || keys.some((key) => !isBlank(record[key]))) return undefined;
  const suggestions = [
    fields.length && 'fill in the fields',
    photos.asksForPhotos() && 'take a photo',
  ].filter(Boolean);
  return findIncompleteReason?.(record) || `Nothing is entered yet: ${suggestions.join(' or ')}.`;
}

export function hasInputForOneDay(form: RecordForm, record: Values, photos: FormPhotos): boolean {
  const fields = form.fields?.filter(({ kind }) => kind !== 'choice');
  return photos.photos.isBusy() || emptyFormMessage({ ...form, fields }, record, photos) === undefined;
}
