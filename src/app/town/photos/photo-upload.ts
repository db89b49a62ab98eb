import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import type { ReplyTexts } from '@app/providers/api-service/replies';

/** What is said when a photo isn't stored. */
export type UploadTexts = Pick<ReplyTexts, 'failed' | 'unexplained' | 'ms'>;

const LOST: UploadTexts = { failed: 'Error uploading image', ms: 4000 };

/** Stores photos at the server. */
@Injectable({ providedIn: 'root' })
export class PhotoUpload {
  private readonly ask = inject(Ask);

  /**
   * The stored photo's address. Undefined when it wasn't stored, and the user has been told, or when it was
   * given up.
   */
  async upload(
    photo: string,
    onProgress: (percent: number) => void,
    signal: AbortSignal,
    lost = LOST,
  ): Promise<string | undefined> {
    const post = { img: photo };
    const address = await this.ask.get<unknown>('support/upload/image', {
      post,
      onProgress,
      signal,
      ...lost,
    });
    return typeof address === 'string' ? address : undefined;
  }
}
