import { Component } from '@angular/core';
import { AreaFigures, AreaQuery } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { Area } from '@app/town/area-figures/area.records';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { AreaSpotCounts, BlackSpotCardCounts } from './black-spots.records';

const COUNT_COLUMNS: AreaColumn<AreaSpotCounts>[] = [
  ['Total', 'ttl_blck_spt_ct'],
  ['Active', 'blck_spt_ct'],
  ['Green', 'ttl_grn_blck_spt_ct'],
];

const createRequestBody = ({ area, day }: AreaQuery<AreaSpotCounts>) => ({
  rd_id: [],
  blck_spt_ctgry_id: [],
  ulb_id: area.ulb_id || null,
  date: day,
});

const SPOT_FIGURES: AreaFigures<AreaSpotCounts, AreaSpotCounts[], BlackSpotCardCounts[]> = {
  heading: 'Black Spot Counts',
  day: { endsToday: true },
  request: (query) =>
    query.area.ulb_id
      ? [
          'blckspt/blackspot/svms/counts',
          { post: { svm_id: null, ...createRequestBody(query) }, messageMs: 4000 },
        ]
      : ['blckspt/blackspot/ulbs/counts', { post: createRequestBody(query), messageMs: 4000 }],
  totals: {
    heading: 'Black Spots',
    request: (query) => [
      'blckspt/blackspot/roads/counts/state',
      { post: { svm_id: null, ...createRequestBody(query) }, messageMs: 4000 },
    ],
    figures: (counts, { ulb_id }) => {
      const areaType = ulb_id ? 'SVM' : 'ULB';
      const figure = (label: string, key: keyof BlackSpotCardCounts) => ({
        label,
        value: counts?.[0]?.[key],
      });
      return [
        figure('Master Blackspots', 'ttl_blck_spt_ct'),
        figure('Active Blackspots', 'blck_spt_ct'),
        figure('Greenspots', 'ttl_grn_blck_spt_ct'),
        figure('Attended', 'atnd_ct'),
        figure('Pending', 'pndng_ct'),
        figure('Rejected', 'rjct_ct'),
        { ...figure(`${areaType}s attended`, 'ulb_atnd'), groupHeading: `${areaType} info` },
        figure(`${areaType}s not attended`, 'nt_atnd_cnt'),
      ];
    },
  },
  table: ({ ulb_id, ulb_nm }) =>
    ulb_id
      ? {
          heading: 'Sachivalayam wise BSMS',
          parentName: `ULB : ${ulb_nm ?? '–'}`,
          columns: [['Sachivalayam', 'svm_nm'], ...COUNT_COLUMNS],
          screenOf: ({ svm_id, svm_nm }) => [
            '/BlackSpotMonitoring',
            { svm_id, svm_nm, ulb_id, ulb_nm } satisfies Area,
          ],
        }
      : {
          heading: 'ULB wise BSMS',
          columns: [['ULB', 'ulb_nm'], ...COUNT_COLUMNS],
          areaOf: ({ ulb_id, ulb_nm }) => ({ ulb_id, ulb_nm }),
        },
};

/** Numbers of black spots on a day, by town and secretariat. */
@Component({
  selector: 'app-bsms-dtls',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="figures" />',
})
export default class BsmsStateUlbWseDtlsComponent {
  protected readonly figures = SPOT_FIGURES;
}
