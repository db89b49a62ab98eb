import { Component, computed } from '@angular/core';
import { openedRecord } from '@app/providers/screens/screens';
import { Town } from '@app/town/area-figures/area.records';
import { RoadDataGroup, RoadTypeLength, RoadTypeRow } from './dashboards.records';
import { DrillDown } from './drill-down';
import { DrillDownComponent } from './drill-down.component';
import { count, total } from './figures';

interface RoadSets {
  results?: readonly [RoadTypeLength[]?, unknown?, Town[]?];
  groupres?: RoadDataGroup[];
}

/** A line of the table: one area's roads of one type. */
type Line = RoadDataGroup & RoadTypeRow;

/** Lengths of roads by type, for each town and secretariat. */
@Component({
  selector: 'app-road-details',
  imports: [DrillDownComponent],
  template: `<app-drill-down [levels]="drill()" />`,
})
export default class RoadDetailsComponent {
  private readonly opened = openedRecord<'/kostelvimrodi/roadsData'>();

  protected readonly drill = computed((): DrillDown<Line, RoadSets> => {
    const road = this.opened()?.road;
    return {
      heading: 'Roads Data',
      rte: 'wrkMnt/roads/details',
      asks: { road },
      having: 'Show only data with Road Repair Works',
      read: (sets) => {
        const [lengths, , towns] = sets?.results ?? [];
        const types = lengths ?? [];
        return {
          card: {
            title: `${road ?? ''} Roads`.trim(),
            picture: 'road',
            figures: [
              { label: '[ Total ]', value: `${total(types.map((type) => type.total)).toFixed(2)} KM` },
              ...types.map((type) => ({
                label: `${type.rd_typ_nm || '–'} Roads`,
                value: `${count(type.total)}KM`,
              })),
            ],
          },
          rows: sets?.groupres ?? [],
          towns: towns ?? [],
          columns: [
            ['Road Type', ({ rd_typ_nm }) => rd_typ_nm || 'No data', 'words'],
            ['Roads', 'rd_ct'],
            ['Road length (KM)', 'rd_lnth'],
            ['Road Repair Works', 'pthle_ct'],
          ],
          parts: ({ details, ...place }) => (details ?? []).map((type) => ({ ...place, ...type })),
        };
      },
      opens: '/potholes/PotholesDetails',
    };
  });
}
