import { Values, isNothing } from '@app/ui/fields/fields';
import { AskedPhotos } from './asked-photos';
import { RecordForm } from './record-form';

/** What is said while nothing is entered. */
export function saidOfBlank(
  { fields = [], places = [], missing }: RecordForm,
  record: Values,
  photos: AskedPhotos,
): string | undefined {
  const keys = [...fields.map(({ key }) => key), ...places.map(({ lat }) => lat)];
  if (photos.taken.all().length || keys.some((key) => !isNothing(record[key]))) return undefined;
  const ways = [fields.length && 'fill in the fields', photos.isAsked() && 'take a photo'].filter(Boolean);
  return missing?.(record) || `Nothing is entered yet: ${ways.join(' or ')}.`;
}

/** Whether what is entered belongs to the day that it was entered on: a town or a device alone does for any. */
export function isForOneDay(form: RecordForm, record: Values, photos: AskedPhotos): boolean {
  const fields = form.fields?.filter(({ kind }) => kind !== 'choice');
  return photos.taken.busy() || saidOfBlank({ ...form, fields }, record, photos) === undefined;
}
