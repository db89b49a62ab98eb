import type { CardLine } from './card-lines';
import { handlerData } from './handler-data';
import { OPTION_CARDS } from './option-cards';

describe('OPTION_CARDS', () => {
  const shown = (key: string, layout: 'single' | 'grouped', data: object) =>
    OPTION_CARDS[key]?.[layout]?.(data).map(({ heading, figures, cells, text }: CardLine) =>
      [heading, text, ...(cells ?? []), ...(figures ?? []).map(({ value, note }) => [value, note].join(''))]
        .filter((part) => part !== undefined)
        .join(' | '),
    );

  it.each([
    ['svm_attendanec', 'single', { emp_cnt: { total_emp: 12, total_prsnt: 9 }, counts: {} }, ['12 | 9 | 3']],
    ['svm_attendanec', 'single', { counts: { TOT_SEC_EMP_CNT: 15, TOT_SEC_EMP_IN: 16 } }, ['15 | 16 | -1']],
    ['svm_attendanec', 'single', { emp_cnt: {}, counts: { TOT_SEC_EMP_CNT: 15 } }, ['0 | 0 | 0']],
    [
      'svm_attendanec',
      'grouped',
      { counts: { total_emp: 5, total_prsnt: 5, TOT_SEC_VV_CNT: 40, TOT_VOL_IN: 31 } },
      ['Secretary Attendance | 0 | 0 | 0', 'Volunteers attendance | 5 | 5 | 0'],
    ],
    [
      'svm_attendanec',
      'grouped',
      { counts: { TOT_SEC_VV_CNT: 40, TOT_VOL_IN: 31 } },
      ['Secretary Attendance | 0 | 0 | 0', 'Volunteers attendance | 40 | 31 | 9'],
    ],
    ['svm_attdnc', 'single', [{ scrtry_ttl: 10, scrtry_prsnt: 7 }], ['Secretary attendance | 10 | 7 | 0']],
    ['ph_attendance', 'single', [{ dsgn_nm: 'Driver', tot_emp: 6 }], ['PH Workers | 6 | 0 | 0 | 0']],
    ['ph_attendance', 'grouped', [{ dsgn_nm: 'Driver', tot_emp: 6 }], ['Driver | 6 | 0 | 0 | 0']],
    ['Grievances', 'single', [], ['0 | 0 | 0', '0 | 0 | 0']],
    ['Grievances', 'grouped', [{ total: 9, inprogress: '4' }], ['9 | 4 | 0', '0 | 0 | 0']],
    ['kavelo_canteen', 'grouped', [{ ttl_lctn_ct: 12 }], ['12 | 0 | 0']],
    [
      'abc',
      'single',
      [{ strlzd_vcnated: 120, no_strlzd_vcnated: 30, strilized: 90 }],
      ['120 | 30(25.00%) | 90(75.00%)'],
    ],
    ['abc', 'single', [], ['0 | 0 | 0']],
    ['vehicle_tracking', 'single', [{}], [' |  | 0']],
    [
      'door_to_door_collection',
      'grouped',
      [{ res_gts: 40, res_cvrd: 45, com_gts: 8 }],
      ['Households | 40 | 45 | -5', 'Appartement | 0 | 0 | 0', 'Commercial | 8 | 0 | 0'],
    ],
    [
      'm_tax',
      'single',
      [{ ttl_hs_hld: 1234567.6, crnt_yr_dmnd_ct: 12.6 }],
      ['12,34,568', '12.6 / 0 | 0 / 0', '0 / 0 | 0 / 0', 'Water Tax', '0 / 0 | 0 / 0'],
    ],
    [
      'pthle_dta',
      'grouped',
      { tot: 10, cmp: 4, resData: [{ rd_typ_nm: 'Tar', total: 6, completed: 1 }] },
      ['10 | 4 | 6', 'Road Type', 'Tar | 6 | 1 | 5'],
    ],
    [
      'waste_prccessing',
      'single',
      [
        { wste_typ_id: 2, wste_typ_nm: 'Dry', gnrtd_wt: 12.5, prcsnd_wt: 10 },
        { wste_typ_id: 5, wste_typ_nm: 'Other' },
      ],
      ['Dry | 12.5 | 10 | 0', 'Other'],
    ],
    ['erp_tax', 'single', [], ['Integration in progress']],
    ['m_tax', 'grouped', [], undefined],
    ['unassessed_prprty', 'single', [], undefined],
    ['grievances', 'single', [], undefined],
  ] as const)('shows %s (%s) of %o', (key, layout, data, lines) => {
    expect(shown(key, layout, data)).toEqual(lines);
  });
});

describe('handlerData', () => {
  it.each([
    [[{ a: 1 }], [{ a: 1 }]],
    [[], []],
    [{ counts: { a: 1 } }, { counts: { a: 1 } }],
    [
      { tot: 3, resData: [] },
      { tot: 3, resData: [] },
    ],
    [{ emp_cnt: {} }, []],
    [undefined, []],
    [null, []],
  ])('takes %o as %o', (data, taken) => {
    expect(handlerData(data)).toEqual(taken);
  });
});
