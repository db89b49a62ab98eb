import { sameValue } from '@app/providers/compare';
import { PhotoData } from '@app/town/photos/photo';
import { toInlineFile } from '@app/town/photos/photo';
import { Field, Values, isBlank } from '@app/ui/fields/fields';
import { WTPParameter, WTPParameterGroup } from './wtp.records';

/** A line in the form for a plant's readings. */
interface SheetLine {
  /** Position and name, such as `1.2 pH`: several lines may have the same name. */
  key: string;
  label: string;
  field?: Field;
  value: string | number;
  isPhoto: boolean;
}

/** The form field for each type of reading. */
const FIELDS_BY_DATA_TYPE: Partial<Record<string, Pick<Field, 'kind' | 'min' | 'max' | 'asRadioButtons'>>> = {
  Decimal: { kind: 'number', min: -Infinity, max: Infinity },
  Int: { kind: 'number', min: -Infinity, max: Infinity },
  Text: {},
  text_area: { kind: 'lines' },
  'Single Select': { kind: 'choice', asRadioButtons: true },
};

const readingOf = ({ valve, dflt_vle_tx }: WTPParameter) =>
  isBlank(valve) && !isBlank(dflt_vle_tx) ? dflt_vle_tx : valve;

const isChoice = ({ dta_type_nm }: WTPParameter) => dta_type_nm === 'Single Select';
const isPhoto = ({ dta_type_nm }: WTPParameter) => dta_type_nm === 'image';

const storedValueOf = (parameter: WTPParameter) =>
  isChoice(parameter) ? parameter.optn_id : readingOf(parameter);

const keyOf = (group: number, index: number, { prmtr_nm }: WTPParameter) =>
  `${group + 1}.${index + 1} ${prmtr_nm ?? '–'}`;

/** Returns the name in a line's key, such as "pH" in `1.2 pH`. */
export const lineNameOf = (key: string) => key.slice(key.indexOf(' ') + 1);

export function toSheetLines({ hr_rge_nm, parameters }: WTPParameterGroup, group: number): SheetLine[] {
  return (parameters ?? []).map((parameter, i) => {
    const { dta_type_nm, radiooptions } = parameter;
    const key = keyOf(group, i, parameter);
    const name = lineNameOf(key);
    const label = hr_rge_nm ? name : `${i + 1}.\u00a0\u00a0${name}`;
    const kind = FIELDS_BY_DATA_TYPE[dta_type_nm];
    const options = radiooptions?.map(({ optn_id: id, optn_nm: name }) => ({ id, name })) ?? [];
    return {
      key,
      label,
      field: kind && { key, label, options, ...kind },
      value: storedValueOf(parameter) ?? '',
      isPhoto: isPhoto(parameter) && !!hr_rge_nm,
    };
  });
}

export const toAttachmentsByLine = (
  photos: readonly (Pick<PhotoData, 'slot' | 'at'> & { url: string })[],
): Values =>
  Object.fromEntries(
    photos.map((photo) => [
      photo.slot,
      [{ ...toInlineFile(photo), ...(photo.at && { lat: photo.at.lat, lng: photo.at.lng }) }],
    ]),
  );

/** Returns the sheet to send: the stored groups with the user's readings. */
export function fillSheet(groups: readonly WTPParameterGroup[], readings: Values): WTPParameterGroup[] {
  return groups.map((group, g) => ({
    ...group,
    parameters:
      group.parameters &&
      group.parameters.map((parameter, i) => {
        const value = readings[keyOf(g, i, parameter)];
        const isNew = value !== undefined && String(value) !== String(storedValueOf(parameter) ?? '');
        return {
          ...parameter,
          valve: readingOf(parameter),
          ...(isNew &&
            (isPhoto(parameter)
              ? { attachments: value as WTPParameter['attachments'] }
              : { [isChoice(parameter) ? 'optn_id' : 'valve']: String(value) })),
        };
      }),
  }));
}

/** Returns all stored readings and photos, by the key of their line. */
export const toReadingsByLine = (groups: readonly WTPParameterGroup[]): Values =>
  Object.fromEntries(
    groups.flatMap((group, g) =>
      toSheetLines(group, g).map(({ key, value }, i) => {
        const parameter = group.parameters![i];
        return [key, isPhoto(parameter) ? (parameter.attachments ?? []) : value];
      }),
    ),
  );

/** Returns the hours without a reading, such as `06:00 - 10:00`. Default values don't count. */
export function findEmptyHours(groups: readonly WTPParameterGroup[]): string[] {
  const isEmpty = ({ valve, dflt_vle_tx, optn_id, attachments }: WTPParameter) =>
    (isBlank(valve) || sameValue(valve, dflt_vle_tx)) && !optn_id && !attachments?.length;
  return groups.flatMap(({ hr_rge_nm, saved, parameters }) =>
    hr_rge_nm && !saved && parameters?.every(isEmpty) ? [hr_rge_nm] : [],
  );
}
