/** The maximum width and height of a photo in pixels, and its JPEG quality from 0 to 100. */
export interface PhotoSize {
  width: number;
  height: number;
  quality: number;
}

/** Thrown by `fitPhoto()` if the worker's code couldn't be loaded. The photo itself may be fine. */
export class NoReader extends Error {}

/**
 * Scales a photo down to `size` and returns it as JPEG data URL, rotated upright. Returns undefined if the file isn't a
 * readable picture. Runs in a worker, so that the screen doesn't freeze and the memory is freed afterwards.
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
