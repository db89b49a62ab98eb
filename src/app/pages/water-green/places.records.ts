export interface PhotoAttachment {
  imge_url_tx: string;
}

/** A record with a location and photos. Older records have a single photo, in `img_url_tx`. */
export interface RecordWithPhotos {
  attachments?: PhotoAttachment[] | null;
  img_url_tx?: string | null;
  lat?: number | string | null;
  lng?: number | string | null;
}
