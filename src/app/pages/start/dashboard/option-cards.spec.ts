import type { CardLine } from './card-lines';
import { toCardData } from './card-data';
import { OPTION_CARDS } from './option-cards';

describe('OPTION_CARDS', () => {
  const shown = (key: string, layout: 'ownCard' | 'sharedCard', data: object) =>
    OPTION_CARDS[key]?.[layout]?.(data).map(({ heading, figures, cells, text }: CardLine) =>
      [heading, text, ...(cells ?? []), ...(figures ?? []).map(({ value, note }) => [value, note].join(''))]
        .filter((part) => part !== undefined)
        .join(' | '),
    );

  it.each([
    ['svm_attendanec', 'ownCard', { emp_cnt: { total_emp: 12, total_prsnt: 9 }, counts: {} }, ['12 | 9 | 3']],
    ['svm_attendanec', 'ownCard', { counts: { TOT_SEC_EMP_CNT: 15, TOT_SEC_EMP_IN: 16 } }, ['15 | 16 | -1']],
    ['svm_attendanec', 'ownCard', { emp_cnt: {}, counts: { TOT_SEC_EMP_CNT: 15 } }, ['0 | 0 | 0']],
    [
      'svm_attendanec',
      'sharedCard',
      { counts: { total_emp: 5, total_prsnt: 5, TOT_SEC_VV_CNT: 40, TOT_VOL_IN: 31 } },
      ['Secretary Attendance | 0 | 0 | 0', 'Volunteers attendance | 5 | 5 | 0'],
    ],
    [
      'svm_attendanec',
      'sharedCard',
      { counts: { TOT_SEC_VV_CNT: 40, TOT_VOL_IN: 31 } },
      ['Secretary Attendance | 0 | 0 | 0', 'Volunteers attendance | 40 | 31 | 9'],
    ],
    ['svm_attdnc', 'ownCard', [{ scrtry_ttl: 10, scrtry_prsnt: 7 }], ['Secretary attendance | 10 | 7 | 0']],
    ['ph_attendance', 'ownCard', [{ dsgn_nm: 'Driver', tot_emp: 6 }], ['PH Workers | 6 | 0 | 0 | 0']],
    ['ph_attendance', 'sharedCard', [{ dsgn_nm: 'Driver', tot_emp: 6 }], ['Driver | 6 | 0 | 0 | 0']],
    ['Grievances', 'ownCard', [], ['0 | 0 | 0', '0 | 0 | 0']],
    ['Grievances', 'sharedCard', [{ total: 9, inprogress: '4' }], ['9 | 4 | 0', '0 | 0 | 0']],
    ['kavelo_canteen', 'sharedCard', [{ ttl_lctn_ct: 12 }], ['12 | 0 | 0']],
    [
      'abc',
      'ownCard',
      [{ strlzd_vcnated: 120, no_strlzd_vcnated: 30, strilized: 90 }],
      ['120 | 30(25.00%) | 90(75.00%)'],
    ],
    ['abc', 'ownCard', [], ['0 | 0 | 0']],
    ['vehicle_tracking', 'ownCard', [{}], [' |  | 0']],
    [
      'door_to_door_collection',
      'sharedCard',
      [{ res_gts: 40, res_cvrd: 45, com_gts: 8 }],
      ['Households | 40 | 45 | -5', 'Appartement | 0 | 0 | 0', 'Commercial | 8 | 0 | 0'],
    ],
    [
      'm_tax',
      'ownCard',
      [{ ttl_hs_hld: 1234567.6, crnt_yr_dmnd_ct: 12.6 }],
      ['12,34,568', '12.6 / 0 | 0 / 0', '0 / 0 | 0 / 0', 'Water Tax', '0 / 0 | 0 / 0'],
    ],
    [
      'pthle_dta',
      'sharedCard',
      { tot: 10, cmp: 4, resData: [{ rd_typ_nm: 'Tar', total: 6, completed: 1 }] },
      ['10 | 4 | 6', 'Road Type', 'Tar | 6 | 1 | 5'],
    ],
    [
      'waste_prccessing',
      'ownCard',
      [
        { wste_typ_id: 2, wste_typ_nm: 'Dry', gnrtd_wt: 12.5, prcsnd_wt: 10 },
        { wste_typ_id: 5, wste_typ_nm: 'Other' },
      ],
      ['Dry | 12.5 | 10 | 0', 'Other'],
    ],
    ['erp_tax', 'ownCard', [], ['Integration in progress']],
    ['m_tax', 'sharedCard', [], undefined],
    ['unassessed_prprty', 'ownCard', [], undefined],
    ['grievances', 'ownCard', [], undefined],
  ] as const)('lines of the card "$0" in the layout "$1" are $3', (key, layout, data, lines) => {
    expect(shown(key, layout, data)).toEqual(lines);
  });
});

describe('toCardData()', () => {
  it.each([
    ['the given rows', [{ a: 1 }], [{ a: 1 }]],
    ['an empty list for an empty list', [], []],
    ['the given record when it has `counts`', { counts: { a: 1 } }, { counts: { a: 1 } }],
    ['the given record when it has `resData`', { tot: 3, resData: [] }, { tot: 3, resData: [] }],
    ['an empty list for any other record', { emp_cnt: {} }, []],
    ['an empty list for undefined', undefined, []],
    ['an empty list for null', null, []],
  ])('returns %s', (_, data, taken) => {
    expect(toCardData(data)).toEqual(taken);
  });
});
