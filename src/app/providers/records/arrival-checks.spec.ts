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

describe('the check for a new record', () => {
  const find = (
    what: SentRequest,
    rows: readonly Bench[] | string,
    more?: Partial<RecordList<Bench>>,
  ): Promise<Arrival> => {
    const arrivalCheck = TestBed.inject(ArrivalChecks).forNew<Bench>(() => ({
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
      'has its photo',
      { photos: [PHOTO] },
      [{ id: 3, photo: `https://a.b${PHOTO}` }],
      { data: { insertId: 3 } },
    ],
    [
      'has another photo',
      { existingIds: [3], photos: [PHOTO] },
      [{ id: 3, name: 'Oak', photo: '/uploads/8.jpg' }],
      false,
      { mightOmitRecord: true },
    ],
    ['may be an older one without photos', { photos: [PHOTO] }, [{ id: 3, name: 'Oak' }], undefined],
    ['was there before', { existingIds: [3] }, [{ id: 3, name: 'Oak' }], false],
    [
      'is one more that says the same',
      { existingIds: [3], photos: [PHOTO] },
      [3, 3].map((id) => ({ id, photo: PHOTO })),
      { data: { insertId: 3 } },
    ],
    ['says something else', { photos: [PHOTO] }, [{ id: 3, name: 'Elm' }], false],
    ['is none', {}, [], false],
    ['is none, in a list that need not have it', {}, [], undefined, { mightOmitRecord: true }],
    ['tells nothing of it', {}, [{ id: 3 }], undefined],
    ['is a text in place of a list', {}, 'No benches', undefined],
  ])('knows it by itself when the row %s', async (_, what, rows, found, more) => {
    expect(await find(sent(what), rows, more)).toEqual(found);
  });

  it.each([
    ['Yes', { data: { insertId: 4 } }],
    ['No', false],
  ])('asks the user about a new row that says the same: %s', async (answer, outcome) => {
    const found = find(sent({ existingIds: [3] }), [
      { id: 3, name: 'Oak' },
      { id: 4, name: 'OAK&#39;' },
    ]);
    const button = () => [...document.querySelectorAll<HTMLElement>('ion-alert button')];
    await tap(() => button().find((it) => it.textContent.trim() === answer));
    expect(await found).toEqual(outcome);
  });

  it('asks about a record once', async () => {
    const [what, rows] = [sent(), [{ id: 4, name: 'Oak' }]];
    const first = find(what, rows);
    await tap(() => document.querySelector<HTMLElement>('ion-alert button'));
    expect(await first).toBe(false);
    expect(await find(what, rows)).toBe(false);
  });

  it.each<[string, string, Arrival]>([
    ['what was sent stands there', 'Elm', { data: undefined }],
    ['all is as before', 'Oak', false],
    ['a colleague has made something else of it', 'Fir', undefined],
  ])('tells of a change whether it has arrived: %s', async (_, name, found) => {
    const bench: Bench = { id: 3, name: 'Oak' };
    const arrivalCheck = TestBed.inject(ArrivalChecks).forChange<Bench>({
      seenVersion: () => bench,
      read: (reader) => reader.row('benches', () => true),
      values: ({ name }) => ({ name }),
      describe: () => '',
    });
    const finding = arrivalCheck.run(sent({ changedValues: { name: 'Elm' } }));
    requestOf('benches').flush({ status: 200, data: [{ id: 3, name }] });
    expect(await finding).toEqual(found);
  });

  it('that fails tells nothing', async () => {
    const arrivalCheck = TestBed.inject(ArrivalChecks).forNew<Bench>(() => ({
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
