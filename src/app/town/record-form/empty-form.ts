import { Values, isNothing } from '@app/ui/fields/fields';
import { FormPhotos } from './form-photos';
import { RecordForm } from './record-form';

/** Returns the message for an empty form; undefined if the form isn't empty. */
export function emptyFormMessage(
  { fields = [], movablePins = [], whyIncomplete }: RecordForm,
  record: Values,
  photos: FormPhotos,
): string | undefined {
  const keys = [...fields.map(({ key }) => key), ...movablePins.map(({ lat }) => lat)];
  if (photos.taken.all().length || keys.some((key) => !isNothing(record[key]))) return undefined;
  const ways = [fields.length && 'fill in the fields', photos.isAsked() && 'take a photo'].filter(Boolean);
  return whyIncomplete?.(record) || `Nothing is entered yet: ${ways.join(' or ')}.`;
}

export function isForOneDay(form: RecordForm, record: Values, photos: FormPhotos): boolean {
  const fields = form.fields?.filter(({ kind }) => kind !== 'choice');
  return photos.taken.busy() || emptyFormMessage({ ...form, fields }, record, photos) === undefined;
}
