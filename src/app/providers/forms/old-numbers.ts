import { withoutAadhaar } from '../aadhaar';
import { KeyValueStore } from '../device/key-value-store';
import { KeptForm, SHELF, SLOW_PHONE_MS, isForm } from './kept-entries';

/** Matches the drafts of properties, but not their photos, which are large. */
const PROPERTY = /\/(assessment|flats of) [^/]*\/(?!photos)/;

/**
 * Removes Aadhaar numbers from the drafts of all users of this phone. Until December 2026, the app stored them there.
 */
export async function removeOldNumbers(store: KeyValueStore) {
  const keys = await store.keys(SLOW_PHONE_MS);
  const parts = keys.filter((key) => key.startsWith(SHELF) && PROPERTY.test(key));
  if (!parts.length) return;
  const summariesLast = [false, true].flatMap((isLast) => parts.filter((key) => isForm(key) === isLast));
  const cleaned = new Set<string>();
  await store.rewrite<object>(summariesLast, (part, key) => {
    const draft = key.slice(0, key.lastIndexOf('/'));
    const clean = withoutAadhaar(part);
    if (clean !== part) cleaned.add(draft);
    return cleaned.has(draft) && isForm(key) ? withoutOwners(clean as KeptForm) : clean;
  });
}

/** Removes the owners from a summary, because their Aadhaar numbers are part of the text. */
const withoutOwners = (form: KeptForm): KeptForm => ({
  ...form,
  text: form.text.replace(/(, )?Owner.*/s, ''),
});
