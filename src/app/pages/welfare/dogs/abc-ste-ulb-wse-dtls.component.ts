import { Component } from '@angular/core';
import { Workplace } from '@app/providers/api-service/session.records';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { formatNumber } from '@app/ui/sums';
import { DogAreaRow, DogSterilizationCounts } from './dogs.records';

type Row = DogAreaRow & Workplace;

const COLUMNS: AreaColumn<Row>[] = [
  ['Sterilized', 'strlzd_vcnated'],
  ['To be Sterilized', 'to_be_sterilized'],
  ['Total', 'trgt_cnt'],
];

/** Formats a count, such as 1,000. Texts from the server stay unchanged. */
const formatCount = (count?: number | string) =>
  typeof count === 'number' && count >= 1000 ? formatNumber(count, 3) : count || 0;

const DOG_FIGURES: AreaFigures<Row, Row[], DogSterilizationCounts[]> = {
  heading: 'ABC & ARV Activities',
  menu: true,
  day: { endsToday: true, resetsAtOnce: true },
  request: ({ area: { ulb_id, svm_id }, day }) => [
    'anmlbrth/getulbwisedata',
    { post: { ulb_id: ulb_id || null, svm_id: svm_id || null, frmDate: day }, messageMs: 4000 },
  ],
  totals: {
    heading: 'ABC & ARV Activities',
    request: ({ area: { dstrt_id, ulb_id, svm_id }, day }) => [
      'anmlbrth/getcrdsdta',
      { post: { distct_id: dstrt_id, ulb_id, svm_id, frmDate: day }, quiet: true },
    ],
    figures: (counts) => {
      const figure = (label: string, key: keyof DogSterilizationCounts) => ({
        label,
        value: counts && formatCount(counts[0]?.[key]),
      });
      return [
        { ...figure('To be Sterilized and Vaccinated as per Survey', 'strlzd_vcnated'), isWide: true },
        figure('Sterilized and Vaccinated', 'no_strlzd_vcnated'),
        figure('To be Sterilized and Vaccinated', 'strilized'),
        figure('% of Sterilization and Vaccination', 'per'),
      ];
    },
  },
  table: ({ ulb_id }) =>
    ulb_id
      ? { columns: [['Sachivalayam', 'svm_nm'], ...COLUMNS] }
      : { heading: 'ULB-wise ABC', columns: [['ULB', 'ulb_nm'], ...COLUMNS] },
};

/** Shows how many dogs were sterilised until the chosen day, by town or by secretariat. */
@Component({
  selector: 'app-abc-ste-ulb-wse-dtls',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="dogFigures" />',
})
export default class ABCSteUlbWseDtlsComponent {
  protected readonly dogFigures = DOG_FIGURES;
}
