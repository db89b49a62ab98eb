import type { PhotoSize } from './fit-photo';

async function shrinkToFit(file: Blob, { width, height, quality }: PhotoSize): Promise<Blob> {
  const picture = await createImageBitmap(file);
  const scale = Math.min(1, width / picture.width, height / picture.height);
  const canvas = new OffscreenCanvas(Math.round(picture.width * scale), Math.round(picture.height * scale));
  const context = canvas.getContext('2d')!;
  // Without a white background, transparent areas turn black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  return canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 });
}

function toDataUrl(file: Blob): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result);
    reader.onerror = reject;
    reader.readAsDataURL(file);
  });
}

addEventListener('message', ({ data: { file, size } }) => {
  shrinkToFit(file, size)
    .then(toDataUrl)
    .catch(() => undefined)
    .then((photo) => postMessage(photo));
});
