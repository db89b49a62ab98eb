import { Component, booleanAttribute, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { Loadable } from '@app/providers/loadable';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { LoadNoteComponent } from '../load-state/load-note.component';
import { LoadStateComponent } from '../load-state/load-state.component';
import { longestWordWidth } from '../longest-word';
import { searchRows } from '../search-rows';
import { VirtualForDirective } from '../virtual-list/virtual-list.component';
import { TemplateDirective } from '../template.directive';

addIcons({ chevronForward });

type Cell = string | number | null | undefined;

/**
 * A column: its heading, and a field or a function for its cells, such as `['Not Assigned', 'unassigned', 'danger']`.
 * - `danger`: figures other than 0 are red.
 * - `words`: the column contains texts, not figures.
 */
export type AreaColumn<T> = readonly [
  heading: string,
  cell: keyof T | ((row: T) => Cell),
  tone?: 'danger' | 'words',
];

/** A table of figures by district, town or secretariat. On a phone, each name is above its figures. */
@Component({
  selector: 'app-area-table',
  imports: [
    EmptyStateComponent,
    IonButton,
    IonIcon,
    LoadNoteComponent,
    LoadStateComponent,
    VirtualForDirective,
    TemplateDirective,
  ],
  templateUrl: './area-table.component.html',
  styleUrl: './area-table.component.css',
  host: {
    class: 'app-opened',
    // If the rows can't be tapped, the table itself gets the focus: the arrow keys then scroll it.
    '[attr.tabindex]': 'isLowestLevel() ? 0 : null',
    '[class.named]': 'showsLabels()',
    '[style.--columns]': 'columnCount()',
    '[style.--figures]': 'figureColumns().length || 1',
    '[style.--word]': 'longestWordWidth()',
  },
})
export class AreaTableComponent<T extends object> {
  readonly rows = input.required<readonly T[]>();
  readonly loadable = input<Loadable<unknown>>();
  /** The first column contains the areas' names. If its heading is empty, the table has no header row. */
  readonly columns = input.required<readonly AreaColumn<T>[]>();
  readonly heading = input('');
  /** Heading of the row numbers. If empty, the rows aren't numbered. */
  readonly numberHeading = input('Sno');
  /** Splits a row into parts, such as a town's roads by type. The second column contains the parts' names. */
  readonly splitRow = input<(row: T) => readonly T[]>();
  readonly search = input('');
  /** Name of the area that all rows belong to, such as a town. */
  readonly parentName = input('');
  /** Text of the button back to the larger area. If empty, there is no button. */
  readonly resetLabel = input('reset');
  /** Whether this is the lowest level: a tap on a row opens nothing. */
  readonly isLowestLevel = input(false, { transform: booleanAttribute });

  readonly opened = output<T>();
  readonly back = output();

  /** Number of figures per line on a phone. Default: up to three. */
  readonly figuresPerLine = input<number>();
  protected readonly figureColumns = computed(() => this.columns().filter((_, i) => !this.isNameColumn(i)));
  protected readonly columnCount = computed(() => {
    const { length } = this.figureColumns();
    return this.figuresPerLine() ?? (Math.ceil(length / Math.ceil(length / 3)) || 1);
  });
  protected readonly showsLabels = computed(() => this.figureColumns().length > this.columnCount());
  protected readonly longestWordWidth = computed(() =>
    longestWordWidth(
      this.columns()
        .slice(1)
        .map(([heading]) => this.breakAfterSlashes(heading)),
    ),
  );
  protected readonly visibleRows = computed(() =>
    searchRows(this.rows(), this.search(), this.searchableTextsOf).map((row, i) => ({ row, number: i + 1 })),
  );

  protected readonly rowOf = ({ row }: { row: T }) => row;

  private readonly searchableTextsOf = (row: T) => {
    const textColumns = this.columns().filter(([, , tone], i) => this.isNameColumn(i) || tone === 'words');
    return [row, ...this.partsOf(row)].flatMap((line) =>
      textColumns.map((it) => this.formatCell(line, it, '')),
    );
  };

  protected readonly isNameColumn = (column: number) => column < (this.splitRow() ? 2 : 1);

  /** Allows a line break after each slash. */
  protected readonly breakAfterSlashes = (heading: string) => heading.replaceAll('/', '/\u200b');

  protected readonly partsOf = (row: T) => this.splitRow()?.(row) ?? [row];

  protected formatCell(row: T, [, cell]: AreaColumn<T>, missing = '0') {
    return String(typeof cell === 'function' ? (cell(row) ?? '') : row[cell] || missing);
  }
}
