import { PhotoSize, fitPhoto } from '@app/providers/device/fit-photo';

const OFFICE_TYPE = 'application/vnd.openxmlformats-officedocument';

/** MIME types of documents, by file extension: some phones don't know them all. */
const DOCUMENT_TYPES: Readonly<Record<string, string>> = {
  csv: 'text/csv',
  docx: `${OFFICE_TYPE}.wordprocessingml.document`,
  pdf: 'application/pdf',
  xls: 'application/vnd.ms-excel',
  xlsx: `${OFFICE_TYPE}.spreadsheetml.sheet`,
};

const ACCEPTED_FILE_TYPES = [
  'image/jpeg',
  'image/png',
  ...Object.keys(DOCUMENT_TYPES).map((extension) => `.${extension}`),
];

/** Lets the user choose a file. If they cancel, the promise usually stays pending. */
export function selectFile(): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: ACCEPTED_FILE_TYPES.join(),
  });
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0]);
    input.click();
  });
}

/** Reads a file as data URL; a picture as JPEG that fits into `size`. Returns undefined if that fails. */
export async function readFile(file: File, size: PhotoSize): Promise<string | undefined> {
  const type = DOCUMENT_TYPES[file.name.split('.').at(-1)!.toLowerCase()];
  if (!type) return fitPhoto(file, size);
  const reader = new FileReader();
  reader.readAsDataURL(new Blob([file], { type }));
  await new Promise((resolve) => (reader.onloadend = resolve));
  return (reader.result as string | null) ?? undefined;
}

export const mimeTypeOf = (url = '') => /^data:(\w+\/[\w.+-]+)/.exec(url)?.[1] ?? 'image/jpeg';

export const isDocument = (url: string) => !mimeTypeOf(url).startsWith('image/');
