import type { RequestContext } from '@app/town/record-form/record-form';
import { Work } from './asset.records';
import { createPhotoLogEntry, createFinalPhotosForm } from './work-photos';
import { WorkKind, isSameWork, groupWorksByState } from './works';

const work = (wrk_id: number, more: Partial<Work>): Work => ({ wrk_id, wrk_nm: '', rd_id: 7, ...more });

describe('repairs and capital works', () => {
  const works = [
    work(1, { cptl_wrk_in: 0, wrk_sts_id: 9 }),
    work(2, { cptl_wrk_in: '0', wrk_sts_id: '10' }),
    work(3, { cptl_wrk_in: '1', wrk_sts_id: 10 }),
    work(4, {}),
  ];
  const cases: [WorkKind, all: number[], going: number[], done: number[]][] = [
    ['All', [1, 2, 3, 4], [1, 4], [2, 3]],
    ['Repair', [1, 2], [1], [2]],
    ['Capital', [3], [], [3]],
  ];
  for (const [kind, ...expected] of cases)
    it(`groupWorksByState() splits works of the kind "${kind}" into unfinished and finished ones`, () => {
      const { all, Inprogress, Repaired } = groupWorksByState(kind, works);
      expect([all, Inprogress, Repaired].map((list) => list.map(({ wrk_id }) => wrk_id))).toEqual(expected);
    });

  it.each<[Partial<Work>, Partial<Work>, boolean]>([
    [{}, {}, true],
    [{}, { cptl_wrk_in: 0 }, true],
    [{ cptl_wrk_in: 1 }, { cptl_wrk_in: '1' }, true],
    [{ cptl_wrk_in: 1 }, {}, false],
    [{ infra_rpr_wrk_id: 8 }, {}, true],
    [{ infra_rpr_wrk_id: 8 }, { infra_rpr_wrk_id: 9 }, false],
  ])(
    'isSameWork() distinguishes works with the same number by their kind and repair id',
    (one, other, isSame) => expect(isSameWork(work(5, one), work(5, other))).toBe(isSame),
  );

  it('createFinalPhotosForm() requires only the final photo that is missing', () => {
    const form = createFinalPhotosForm(work(5, { fnl_lng_img_url_tx: '/a' }));
    expect(form.findIncompleteReason!(form.record!)).toBe('Add short image');
    const taken = { ...form.record, fnl_shrt_img_url_tx: '/b' };
    expect(form.findIncompleteReason!(taken)).toBeUndefined();
    expect(form.request(taken, { owner: {} as RequestContext['owner'], location: {} })[1]).toMatchObject({
      fnllngimg: '/a',
      fnlshrtimg: '/b',
    });
  });

  it('createPhotoLogEntry() returns the replaced photos', () => {
    const known = { wrkid: 5, wrksts: 10 };
    const changes: [Partial<Work>, 'intl' | 'fnl', object | undefined][] = [
      [{}, 'intl', undefined],
      [{ intl_lng_img_url_tx: '/x' }, 'intl', { intllngimg: '/x', intlimg: '/x', kyintllng: 27 }],
      [{ intl_shrt_img_url_tx: '/x' }, 'intl', { intlshrtimg: '/x', kyintlshrt: 26 }],
      [
        { intl_lng_img_url_tx: '/x', intl_shrt_img_url_tx: '/y' },
        'intl',
        { intllngimg: '/x', intlshrtimg: '/y', kyintlshrt: 26, kyintllng: 27 },
      ],
      [{ fnl_lng_img_url_tx: '/x' }, 'fnl', { fnllngimg: '/x', kyfnllng: 29 }],
      [{ fnl_shrt_img_url_tx: '/x' }, 'fnl', { fnlshrtimg: '/x', kyfnlshrt: 28 }],
    ];
    for (const [taken, pair, change] of changes)
      expect(createPhotoLogEntry(work(5, { wrk_sts_id: 10 }), taken, pair)).toEqual(
        change && { ...known, ...change },
      );
  });
});
