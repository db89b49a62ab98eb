import type { Field } from '@app/ui/fields/fields';
import type { PreviewPhoto } from '@app/ui/image-preview/image-preview.component';
import type { RecordWithPhotos, PhotoAttachment } from './places.records';

export function photosOf({ attachments, img_url_tx }: RecordWithPhotos): PreviewPhoto[] {
  const urls = attachments?.map((it) => it.imge_url_tx).filter(Boolean) ?? [];
  const single = img_url_tx ? [img_url_tx] : [];
  return (urls.length ? urls : single).map((url) => ({ url }));
}

export const toAttachment = ({ url }: { url: string }): PhotoAttachment => ({ imge_url_tx: url });

/** Converts a number field for a request: '' if nobody typed in it, null if it was emptied. */
export const toRequestNumber = (typed: unknown) => (typed == null ? '' : typed === '' ? null : Number(typed));

/** Returns a yes/no field that is sent as "1" or "0". */
export const createYesNoField = (key: string, label: string): Field => ({
  key,
  label,
  kind: 'choice',
  options: [
    { id: '1', name: 'Yes' },
    { id: '0', name: 'No' },
  ],
  required: 'Select Yes or No',
});
