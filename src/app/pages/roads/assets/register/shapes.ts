import type { PhotoSlot } from '@app/town/record-form/record-form';
import type { Field } from '@app/ui/fields/fields';
import type { End, Names } from './register';

/** What runs along a road has a start and an end. */
export const START: End = {
  name: 'Start',
  photo: 'img_url_txt_intl',
  lat: 'strtlat',
  lng: 'strtlng',
  sent: {
    photo: ['img_url_strt', 'img_url_txt_intl'],
    lat: ['strtlat', 'estrtlat'],
    lng: ['strtlng', 'estrtlng'],
  },
};
export const END: End = {
  name: 'End',
  photo: 'img_url_txt_fnl',
  lat: 'endlat',
  lng: 'endlng',
  sent: {
    photo: ['img_url_end', 'img_url_txt_fnl'],
    lat: ['endlat', 'eendlat'],
    lng: ['endlng', 'eendlng'],
  },
};

/** What stands beside a road has one place. */
export const PLACE: End = {
  name: '',
  photo: 'img_url_txt',
  lat: 'lat',
  lng: 'lng',
  sent: { photo: ['img_url', 'img_url_txt'], lat: ['lat', 'lat'], lng: ['lng', 'lng'] },
};

export const FROM: Omit<Field, 'key'> = { label: 'Start Land Mark', placeholder: 'Dr.no/ Start landmark' };
export const TO: Omit<Field, 'key'> = { label: 'End Landmark', placeholder: 'Dr.no/ End landmark' };
export const SENT_FROM: Names = ['strtlnd_mrk_txt', 'strtlnd_mrk_txt'];
export const SENT_TO: Names = ['endlnd_mrk_txt', 'endlnd_mrk_txt'];

/** Where an asset belongs. */
export const WHERE = {
  rd_id: ['rd_id', '', 'rd_id'],
  svm_id: ['svm_id'],
  infra_ctgry_id: ['infra_ctgry_id', '', 'infra_ctgry_id'],
} satisfies Record<string, Names>;

/** Photos of what has to be repaired, and of how it was left. */
export const BEFORE: readonly PhotoSlot[] = [
  { caption: 'Long View', photo: 'intl_lng_img_url_tx' },
  { caption: 'Short View', photo: 'intl_shrt_img_url_tx' },
];
export const AFTER: readonly PhotoSlot[] = [
  { caption: 'Final Long View', photo: 'fnl_lng_img_url_tx' },
  { caption: 'Final Short View', photo: 'fnl_shrt_img_url_tx' },
];

export const DESCRIPTION: Field = { key: 'cmnt_txt', label: 'Description', kind: 'lines' };

export const ALONG: readonly Field[] = [
  { key: 'strt_lnd', label: 'Start land mark' },
  { key: 'end_lnd', label: 'End land mark' },
];

/** Photos of a stretch that a larger work is planned for. */
export const STRETCH: readonly PhotoSlot[] = [
  { caption: 'Long View Start', photo: 'intl_lng_img_url_tx' },
  { caption: 'Short View Start', photo: 'intl_shrt_img_url_tx' },
  { caption: 'Long View End', photo: 'lng_img_txt_end' },
  { caption: 'Short View End', photo: 'shrt_img_txt_end' },
];
