/** A photo as records of parks, wells and water bodies carry it. */
export interface PhotoAttachment {
  /** its address at the server */
  imge_url_tx: string;
}

/** What has photos and a place; older records have one photo only. */
export interface Photographed {
  attachments?: PhotoAttachment[] | null;
  img_url_tx?: string | null;
  lat?: number | string | null;
  lng?: number | string | null;
}
