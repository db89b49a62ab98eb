import { TestBed } from '@angular/core/testing';
import { requestOf, tap, until } from '@testing/server';
import { Arrival, SentRequest } from './sent-request';
import { ArrivalChecks, RecordList } from './arrival-checks';

interface Bench {
  id: number;
  name?: string;
  photo?: string;
}

const sent = (more: Partial<SentRequest> = {}): SentRequest => ({
  rte: 'add',
  body: { name: 'Oak' },
  photos: [],
  ...more,
});
const PHOTO = '/uploads/7.jpg';

describe('ArrivalChecks', () => {
  const find = (
    what: SentRequest,
    rows: readonly Bench[] | string,
    more?: Partial<RecordList<Bench>>,
  ): Promise<Arrival> => {
    const arrivalCheck = TestBed.inject(ArrivalChecks).forNewRecord<Bench>(() => ({
      rte: 'benches',
      idOf: ({ id }) => id,
      nameOf: ({ name = '' }) => name,
      ...more,
    }));
    const found = arrivalCheck.run(what);
    requestOf('benches').flush({ status: 200, data: rows });
    return found;
  };

  it.each<[string, Partial<SentRequest>, Bench[] | string, Arrival, Partial<RecordList<Bench>>?]>([
    [
      'finds the record by its photo',
      { photos: [PHOTO] },
      [{ id: 3, photo: `https://a.b${PHOTO}` }],
      { data: { insertId: 3 } },
    ],
    [
      'returns false when the listed record has another photo',
      { existingIds: [3], photos: [PHOTO] },
      [{ id: 3, name: 'Oak', photo: '/uploads/8.jpg' }],
      false,
      { mightOmitRecord: true },
    ],
    [
      'returns undefined when the listed record may be older',
      { photos: [PHOTO] },
      [{ id: 3, name: 'Oak' }],
      undefined,
    ],
    [
      'returns false when the listed record existed before the save',
      { existingIds: [3] },
      [{ id: 3, name: 'Oak' }],
      false,
    ],
    [
      'finds the second of two equal records',
      { existingIds: [3], photos: [PHOTO] },
      [3, 3].map((id) => ({ id, photo: PHOTO })),
      { data: { insertId: 3 } },
    ],
    [
      'returns false when the listed record has other values',
      { photos: [PHOTO] },
      [{ id: 3, name: 'Elm' }],
      false,
    ],
    ['returns false when the list is empty', {}, [], false],
    [
      'returns undefined when the list is empty and might omit the record',
      {},
      [],
      undefined,
      { mightOmitRecord: true },
    ],
    ['returns undefined when the listed record has no values to compare', {}, [{ id: 3 }], undefined],
    ['returns undefined when the reply is not a list', {}, 'No benches', undefined],
  ])('forNewRecord() %s', async (_, what, rows, found, more) => {
    expect(await find(sent(what), rows, more)).toEqual(found);
  });

  it.each([
    ['Yes', { data: { insertId: 4 } }],
    ['No', false],
  ])(
    'forNewRecord() follows the answer "%s" to the question "Is this the one you sent?"',
    async (answer, outcome) => {
      const found = find(sent({ existingIds: [3] }), [
        { id: 3, name: 'Oak' },
        { id: 4, name: 'OAK&#39;' },
      ]);
      const button = () => [...document.querySelectorAll<HTMLElement>('ion-alert button')];
      await tap(() => button().find((it) => it.textContent.trim() === answer));
      expect(await found).toEqual(outcome);
    },
  );

  it('forNewRecord() asks the user only once about the same record', async () => {
    const [what, rows] = [sent(), [{ id: 4, name: 'Oak' }]];
    const first = find(what, rows);
    await tap(() => document.querySelector<HTMLElement>('ion-alert button'));
    expect(await first).toBe(false);
    expect(await find(what, rows)).toBe(false);
  });

  it.each<[string, string, Arrival]>([
    ['has arrived when the record has the new value', 'Elm', { data: undefined }],
    ['has not arrived when the record has the old value', 'Oak', false],
    ['might have arrived when a colleague has changed the value again', 'Fir', undefined],
  ])('forChange() reports that the change %s', async (_, name, found) => {
    const bench: Bench = { id: 3, name: 'Oak' };
    const arrivalCheck = TestBed.inject(ArrivalChecks).forChange<Bench>({
      seenVersion: () => bench,
      reread: (reader) => reader.row('benches', () => true),
      values: ({ name }) => ({ name }),
      describe: () => '',
    });
    const finding = arrivalCheck.run(sent({ changedValues: { name: 'Elm' } }));
    requestOf('benches').flush({ status: 200, data: [{ id: 3, name }] });
    expect(await finding).toEqual(found);
  });

  it('forNewRecord() shows no message when the list cannot be loaded', async () => {
    const arrivalCheck = TestBed.inject(ArrivalChecks).forNewRecord<Bench>(() => ({
      rte: 'benches',
      idOf: ({ id }) => id,
      nameOf: () => '',
    }));
    const found = arrivalCheck.run(sent());
    requestOf('benches').error();
    expect(await found).toBeUndefined();
    await until(() => expect(document.querySelector('ion-toast')).toBeNull());
  });
});
