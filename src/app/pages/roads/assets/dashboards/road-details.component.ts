import { Component, computed } from '@angular/core';
import { openedRecord } from '@app/providers/screens/screens';
import { Town } from '@app/town/area-figures/area.records';
import { RoadDataGroup, RoadTypeLength, RoadTypeRow } from './dashboards.records';
import { DrillDownSettings } from './drill-down';
import { DrillDownComponent } from './drill-down.component';
import { formatCount, sumAndRound } from './figures';

interface RoadReply {
  results?: readonly [RoadTypeLength[]?, unknown?, Town[]?];
  groupres?: RoadDataGroup[];
}

/** A line of the table: one area's roads of one type. */
type RoadTypeLine = RoadDataGroup & RoadTypeRow;

/** Lengths of roads by type, for each town and secretariat. */
@Component({
  selector: 'app-road-details',
  imports: [DrillDownComponent],
  template: `<app-drill-down [settings]="settings()" />`,
})
export default class RoadDetailsComponent {
  private readonly selectedRoads = openedRecord<'/kostelvimrodi/roadsData'>();

  protected readonly settings = computed((): DrillDownSettings<RoadTypeLine, RoadReply> => {
    const road = this.selectedRoads()?.road;
    return {
      heading: 'Roads Data',
      rte: 'wrkMnt/roads/details',
      requestValues: { road },
      filterLabel: 'Show only data with Road Repair Works',
      convert: (sets) => {
        const [lengths, , towns] = sets?.results ?? [];
        const types = lengths ?? [];
        return {
          card: {
            title: `${road ?? ''} Roads`.trim(),
            pictureName: 'road',
            figures: [
              { label: '[ Total ]', value: `${sumAndRound(types.map((type) => type.total)).toFixed(2)} KM` },
              ...types.map((type) => ({
                label: `${type.rd_typ_nm || '–'} Roads`,
                value: `${formatCount(type.total)}KM`,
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
          splitRow: ({ details, ...area }) => (details ?? []).map((type) => ({ ...area, ...type })),
        };
      },
      secretariatAddress: '/potholes/PotholesDetails',
    };
  });
}
