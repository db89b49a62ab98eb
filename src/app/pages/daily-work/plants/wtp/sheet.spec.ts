import {
  toAttachmentsByLine,
  findEmptyHours,
  fillSheet,
  toSheetLines,
  lineNameOf,
  toReadingsByLine,
} from './sheet';
import { WTPParameterGroup } from './wtp.records';

describe("the form for a plant's readings", () => {
  const photo = { prmtr_nm: 'Photo', dta_type_nm: 'image' };
  const groups = [
    {
      hr_rge_nm: '06:00 - 10:00',
      parameters: [
        { prmtr_nm: 'Chlorine', dta_type_nm: 'Decimal', dflt_vle_tx: '0.2' },
        { prmtr_nm: 'pH', dta_type_nm: 'Decimal', dflt_vle_tx: '7', valve: '7.4' },
        {
          prmtr_nm: 'Colour',
          dta_type_nm: 'Single Select',
          radiooptions: [{ optn_id: 7, optn_nm: 'Clear' }],
        },
        photo,
        photo,
      ],
    },
    { parameters: [photo, { prmtr_nm: 'Tags', dta_type_nm: 'Multi Select' }] },
  ] satisfies WTPParameterGroup[];
  const lines = groups.map(toSheetLines);

  it('toSheetLines() creates the fields that the server has defined', () => {
    expect(lines[0].map(({ field, value, isPhoto }) => [field?.kind, value, isPhoto])).toEqual([
      ['number', '0.2', false],
      ['number', '7.4', false],
      ['choice', '', false],
      [undefined, '', true],
      [undefined, '', true],
    ]);
    expect(lines[0].map(({ key }) => lineNameOf(key))).toEqual(lines[0].map(({ label }) => label));
    expect(lines[1].map(({ label, field, isPhoto }) => [label, field, isPhoto])).toEqual([
      ['1.\u00a0\u00a0Photo', undefined, false],
      ['2.\u00a0\u00a0Tags', undefined, false],
    ]);
  });

  it('fillSheet() adds each photo to its own line when several lines have the same name', () => {
    const [chlorine, , colour, first, second] = lines[0];
    const at = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
    const photos = [
      { slot: second.key, url: 'data:2' },
      { slot: first.key, url: 'data:1', at },
    ];
    const [{ parameters }, other] = fillSheet(groups, {
      [chlorine.key]: '',
      [colour.key]: 7,
      ...toAttachmentsByLine(photos),
    });
    const sent = { fl_type: 'image/jpeg', fl_name: '' };
    expect(JSON.parse(JSON.stringify(parameters))).toEqual([
      { ...groups[0].parameters[0], valve: '' },
      groups[0].parameters[1],
      { ...groups[0].parameters[2], optn_id: '7' },
      { ...photo, attachments: [{ ...sent, base64: 'data:1', lat: 16.5, lng: 80.6 }] },
      { ...photo, attachments: [{ ...sent, base64: 'data:2' }] },
    ]);
    expect(other).toEqual(groups[1]);
  });

  it.each([
    ['a stored reading of 0', { valve: 0, dflt_vle_tx: '0.2' }, 0],
    ['a stored text', { valve: '<0.2', dflt_vle_tx: '0.2' }, '<0.2'],
    ['the default value of an empty reading', { valve: '', dflt_vle_tx: '0.2' }, '0.2'],
    ['an empty reading', { valve: null }, null],
  ])('fillSheet() keeps %s when the user has not changed the line', (_, reading, valve) => {
    const sheet = [{ parameters: [{ prmtr_nm: 'Chlorine', dta_type_nm: 'Decimal', ...reading }] }];
    for (const mergedValues of [{}, toReadingsByLine(sheet)])
      expect(fillSheet(sheet, mergedValues)[0].parameters![0].valve).toBe(valve);
  });

  it('findEmptyHours() leaves out hours with a reading of 0', () => {
    const parameters = [{ prmtr_nm: 'Chlorine', dta_type_nm: 'Decimal', dflt_vle_tx: '0.2', valve: 0 }];
    expect(findEmptyHours([{ hr_rge_nm: '06:00 - 10:00', parameters }])).toEqual([]);
  });

  it('findEmptyHours() returns the hours without new readings or photos', () => {
    const [morning, noon] = [groups[0], { ...groups[0], hr_rge_nm: '10:00 - 14:00', parameters: [photo] }];
    const sheet = [{ ...morning, parameters: [{ ...groups[0].parameters[0], valve: '0.2' }] }, noon];
    const [chlorine, log] = sheet.flatMap(toSheetLines);
    expect(findEmptyHours(sheet)).toEqual(['06:00 - 10:00', '10:00 - 14:00']);
    expect(findEmptyHours([{ ...sheet[0], saved: true }, noon])).toEqual(['10:00 - 14:00']);

    const entered = { [chlorine.key]: '0.3', ...toAttachmentsByLine([{ slot: log.key, url: 'data:1' }]) };
    const sent = fillSheet(sheet, entered);
    expect(findEmptyHours(sent)).toEqual([]);
    expect([toReadingsByLine(sheet), toReadingsByLine(sent)]).toEqual([
      { [chlorine.key]: '0.2', [log.key]: [] },
      entered,
    ]);
  });
});
