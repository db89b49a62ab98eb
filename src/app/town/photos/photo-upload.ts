import { Injectable, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import type { ReplyTexts } from '@app/providers/api-service/replies';
import { Session } from '@app/providers/api-service/session';

/** What is said when a photo isn't stored. */
export type UploadTexts = Pick<ReplyTexts, 'failed' | 'unexplained' | 'ms'>;

const LOST: UploadTexts = { failed: 'Error uploading image', ms: 4000 };

/** Stores photos at the server, one after the other: side by side none would get through a weak network in time. */
@Injectable({ providedIn: 'root' })
export class PhotoUpload {
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  /** Settles once all that were begun have ended. */
  private last: Promise<unknown> = Promise.resolve();

  /**
   * The stored photo's address. Undefined when it wasn't stored, and the user has been told, or when it was
   * given up.
   */
  upload(
    photo: string,
    onProgress: (percent: number) => void,
    signal: AbortSignal,
    lost = LOST,
  ): Promise<string | undefined> {
    const sent = this.session.within(this.last).then(async () => {
      if (signal.aborted) return undefined;
      const post = { img: photo };
      const address = await this.ask.get<unknown>('support/upload/image', {
        post,
        onProgress,
        signal,
        ...lost,
      });
      return typeof address === 'string' ? address : undefined;
    });
    this.last = sent.catch(() => undefined);
    return sent;
  }
}
