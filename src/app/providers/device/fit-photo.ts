/** The box that a photo is fitted into, in pixels, and how finely it is written, up to 100. */
export interface PhotoSize {
  width: number;
  height: number;
  quality: number;
}

/** Why no photo can be read: the code for it hasn't come. */
export class NoReader extends Error {}

/**
 * The picture of a file as the data URL of a JPEG, upright; undefined when the file holds none. A worker
 * does it: the screen stays at hand, and the memory is free again afterwards.
 */
export async function fitPhoto(file: Blob, size: PhotoSize): Promise<string | undefined> {
  const worker = new Worker(new URL('./fit-photo.worker', import.meta.url));
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = () => reject(new NoReader());
      worker.postMessage({ file, size });
    });
  } finally {
    worker.terminate();
  }
}
