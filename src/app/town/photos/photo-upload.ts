import { Injectable, inject } from '@angular/core';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';

/** Stores photos at the server. */
@Injectable({ providedIn: 'root' })
export class PhotoUpload {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);

  /** The stored photo's address; undefined when it wasn't stored, and the user has been told. */
  async upload(photo: string): Promise<string | undefined> {
    const request = this.api.post<string>('support/upload/image', { img: photo });
    const options = { overlay: false, failed: 'The photo could not be uploaded.', ms: 4000 };
    return (await this.ask.data(request, options)) || undefined;
  }
}
