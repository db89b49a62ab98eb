import { sameValue } from '@app/providers/same';
import { PhotoData } from '@app/town/photos/photo';
import { inline } from '@app/town/photos/photos';
import { Field, Values } from '@app/ui/fields/fields';
import { WTPParameter, WTPParameterGroup } from './wtp.records';

/** One line of the sheet: a field, a photo, or only a name. */
interface SheetLine {
  /** Tells it from all others, also from those of the same name. */
  key: string;
  label: string;
  field?: Field;
  value: string | number;
  isPhoto: boolean;
}

/** How each type of reading is entered. What is counted isn't known here: a meter may show any number. */
const KINDS: Partial<Record<string, Pick<Field, 'kind' | 'min' | 'max' | 'few'>>> = {
  Decimal: { kind: 'number', min: -Infinity, max: Infinity },
  Int: { kind: 'number', min: -Infinity, max: Infinity },
  Text: {},
  text_area: { kind: 'lines' },
  'Single Select': { kind: 'choice', few: true },
};

/** What stands there before anybody enters something. */
const given = ({ valve, dflt_vle_tx }: WTPParameter) => valve || dflt_vle_tx || valve;

const isChoice = ({ dta_type_nm }: WTPParameter) => dta_type_nm === 'Single Select';

const keyOf = (group: number, index: number, { prmtr_nm }: WTPParameter) =>
  `${group + 1}.${index + 1} ${prmtr_nm}`;

/** What a reading is called, by the key of its line. */
export const nameOf = (key: string) => key.slice(key.indexOf(' ') + 1);

/** The lines of a group. Without hours they are numbered, and have no photos. */
export function linesOf({ hr_rge_nm, parameters }: WTPParameterGroup, group: number): SheetLine[] {
  return parameters.map((parameter, i) => {
    const { prmtr_nm, dta_type_nm, radiooptions, optn_id } = parameter;
    const key = keyOf(group, i, parameter);
    const label = hr_rge_nm ? prmtr_nm : `${i + 1}.\u00a0\u00a0${prmtr_nm}`;
    const kind = KINDS[dta_type_nm];
    const options = radiooptions?.map(({ optn_id: id, optn_nm: name }) => ({ id, name })) ?? [];
    return {
      key,
      label,
      field: kind && { key, label, options, ...kind },
      value: (isChoice(parameter) ? optn_id : given(parameter)) ?? '',
      isPhoto: dta_type_nm === 'image' && !!hr_rge_nm,
    };
  });
}

/** The sheet as it is sent: with what was entered, by the keys of the lines, and each photo at its own line. */
export function filledIn(
  groups: readonly WTPParameterGroup[],
  entered: Values,
  photos: readonly (Pick<PhotoData, 'slot' | 'at'> & { url: string })[],
): WTPParameterGroup[] {
  return groups.map((group, g) => ({
    ...group,
    parameters: group.parameters.map((parameter, i) => {
      const key = keyOf(g, i, parameter);
      const value = entered[key];
      const attachments = photos
        .filter(({ slot }) => slot === key)
        .map((photo) => ({ ...inline(photo), lat: photo.at?.lat, lng: photo.at?.lng }));
      return {
        ...parameter,
        valve: given(parameter),
        ...(value !== undefined && { [isChoice(parameter) ? 'optn_id' : 'valve']: String(value) }),
        ...(attachments.length && { attachments }),
      };
    }),
  }));
}

/** The readings by the keys of their lines. */
export const valuesOf = (groups: readonly WTPParameterGroup[]): Values =>
  Object.fromEntries(groups.flatMap(linesOf).map(({ key, value }) => [key, value]));

/** Whether the server's sheet says what was sent. */
export function hasAll(now: readonly WTPParameterGroup[], sent: readonly WTPParameterGroup[]): boolean {
  const photosIn = (groups: readonly WTPParameterGroup[]) =>
    groups.flatMap(({ parameters }) => parameters).flatMap(({ attachments = [] }) => attachments).length;
  const values = valuesOf(now);
  const isThere = ([key, value]: [string, unknown]) => sameValue(values[key], value);
  return Object.entries(valuesOf(sent)).every(isThere) && photosIn(now) >= photosIn(sent);
}

/** The hours for which nobody has entered anything. */
export function emptyHours(groups: readonly WTPParameterGroup[]): string[] {
  const isEmpty = ({ valve, dflt_vle_tx, optn_id, attachments }: WTPParameter) =>
    (!valve || valve === dflt_vle_tx) && !optn_id && !attachments?.length;
  return groups.flatMap(({ hr_rge_nm, saved, parameters }) =>
    hr_rge_nm && !saved && parameters.every(isEmpty) ? [hr_rge_nm] : [],
  );
}
