import { Injectable, inject } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { ReplyTexts } from '@app/providers/api-service/replies';
import { Session } from '@app/providers/api-service/session';

export type UploadTexts = Pick<ReplyTexts, 'failed' | 'failedWithoutReason' | 'messageMs'>;

const DEFAULT_TEXTS: UploadTexts = { failed: 'Error uploading image', messageMs: 4000 };

/** Uploads photos one after the other: on a weak network, several at once would all time out. */
@Injectable({ providedIn: 'root' })
export class PhotoUpload {
  private readonly api = inject(Api);
  private readonly session = inject(Session);
  private earlierUploads: Promise<unknown> = Promise.resolve();

  /** Returns the photo's address on the server. If the upload fails, shows a message and returns undefined. */
  upload(
    photo: string,
    onProgress: (percent: number) => void,
    signal: AbortSignal,
    texts = DEFAULT_TEXTS,
  ): Promise<string | undefined> {
    const sent = this.session.cancelIfEnded(this.earlierUploads).then(async () => {
      if (signal.aborted) return undefined;
      const post = { img: photo };
      const address = await this.api.get<unknown>('support/upload/image', {
        post,
        onProgress,
        signal,
        ...texts,
      });
      return typeof address === 'string' ? address : undefined;
    });
    this.earlierUploads = sent.catch(() => undefined);
    return sent;
  }
}
