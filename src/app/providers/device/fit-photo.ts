/** Maximum width and height in pixels, and JPEG quality from 0 to 100. */
export interface PhotoSize {
  width: number;
  height: number;
  quality: number;
}

/** Thrown if the worker that reads photos couldn't be loaded. */
export class PhotoReaderNotLoaded extends Error {}

/** Returns the photo as JPEG data URL, scaled down to `size`; undefined if the file isn't a picture. */
export async function fitPhoto(file: Blob, size: PhotoSize): Promise<string | undefined> {
  const worker = new Worker(new URL('./fit-photo.worker', import.meta.url));
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = () => reject(new PhotoReaderNotLoaded());
      worker.postMessage({ file, size });
    });
  } finally {
    worker.terminate();
  }
}
