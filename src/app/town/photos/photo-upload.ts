import { HttpClient, HttpEventType } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, defaultIfEmpty, filter, fromEvent, map, takeUntil, tap } from 'rxjs';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';
import { ApiReply } from '../../providers/api-service/session.records';
import { NativeHttp } from '../../providers/device/native-http';

const ROUTE = 'support/upload/image';

/** Stores photos at the server. */
@Injectable({ providedIn: 'root' })
export class PhotoUpload {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly http = inject(HttpClient);
  private readonly native = inject(NativeHttp);

  /**
   * The stored photo's address. Undefined when it wasn't stored, and the user has been told, or when it was
   * given up.
   */
  async upload(
    photo: string,
    onProgress: (percent: number) => void,
    givenUp: AbortSignal,
  ): Promise<string | undefined> {
    const request = this.send({ img: photo }, onProgress).pipe(
      takeUntil(fromEvent(givenUp, 'abort')),
      defaultIfEmpty({ status: 200, data: '' }),
    );
    const options = { overlay: false, failed: 'The photo could not be uploaded.', ms: 4000 };
    return (await this.ask.data(request, options)) || undefined;
  }

  /** The phone's own client says nothing on the way. */
  private send(photo: { img: string }, onProgress: (percent: number) => void): Observable<ApiReply<string>> {
    if (this.native.inUse) return this.api.post(ROUTE, photo);
    const options = { observe: 'events', reportProgress: true, withCredentials: true } as const;
    return this.http.post<ApiReply<string>>(ROUTE, { data: photo }, options).pipe(
      tap((event) => {
        if (event.type === HttpEventType.UploadProgress && event.total)
          onProgress((100 * event.loaded) / event.total);
      }),
      filter((event) => event.type === HttpEventType.Response),
      map(({ body }) => body!),
    );
  }
}
