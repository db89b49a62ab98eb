import { Component, booleanAttribute, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { Loaded } from '@app/providers/loaded';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { LoadNoteComponent } from '../load-state/load-note.component';
import { LoadStateComponent } from '../load-state/load-state.component';
import { longestWord } from '../longest-word';
import { matching } from '../matching';
import { PagedDirective } from '../paged-list/paged-list.component';
import { TemplateDirective } from '../template.directive';

addIcons({ chevronForward });

type Cell = string | number | null | undefined;

/**
 * A heading and what stands below it: a field that holds a count, 0 when it is missing, or a function for
 * anything else. A `danger` stands out unless it is 0; `words` are no figure.
 */
export type AreaColumn<T> = readonly [
  heading: string,
  of: keyof T | ((row: T) => Cell),
  tone?: 'danger' | 'words',
];

/**
 * Figures by district, town or secretariat, for lists of any length: the name of each place above its
 * figures, so that they can be read on a small phone.
 */
@Component({
  selector: 'app-area-table',
  imports: [
    EmptyStateComponent,
    IonButton,
    IonIcon,
    LoadNoteComponent,
    LoadStateComponent,
    PagedDirective,
    TemplateDirective,
  ],
  templateUrl: './area-table.component.html',
  styleUrl: './area-table.component.css',
  host: {
    class: 'app-opened',
    // Rows that can't be tapped are scrolled with the keys.
    '[attr.tabindex]': 'last() ? 0 : null',
    '[class.named]': 'named()',
    '[style.--columns]': 'perLine()',
    '[style.--figures]': 'figures().length || 1',
    '[style.--word]': 'word()',
  },
})
export class AreaTableComponent<T extends object> {
  readonly rows = input.required<readonly T[]>();
  /** What the rows are loaded with: how far it is stands below the headings. */
  readonly loaded = input<Loaded<unknown>>();
  /** The places' names first, then the figures. Without a heading for the names there is none above the rows. */
  readonly columns = input.required<readonly AreaColumn<T>[]>();
  readonly heading = input('');
  /** Stands above the rows' numbers; without it there are none. */
  readonly number = input('Sno');
  /** The parts that a row is made up of: their names are in the second column, figures in the others. */
  readonly parts = input<(row: T) => readonly T[]>();
  /** Only the rows that hold this text are shown. */
  readonly search = input('');
  /** The place that these rows lie in. */
  readonly within = input('');
  /** What the button is called that leads out of there, if one does. */
  readonly out = input('reset');
  /** These rows lead no further. */
  readonly last = input(false, { transform: booleanAttribute });

  readonly opened = output<T>();
  readonly back = output();

  /** How many figures stand in a line, at most three; on a wide screen all of them beside the name. */
  readonly across = input<number>();
  protected readonly figures = computed(() => this.columns().filter((_, i) => !this.isWhole(i)));
  protected readonly perLine = computed(() => {
    const { length } = this.figures();
    return this.across() ?? (Math.ceil(length / Math.ceil(length / 3)) || 1);
  });
  /** In a block of several lines each figure has its name beside it; in one line that stands in the heading. */
  protected readonly named = computed(() => this.figures().length > this.perLine());
  protected readonly word = computed(() =>
    longestWord(
      this.columns()
        .slice(1)
        .map(([heading]) => this.foldable(heading)),
    ),
  );
  protected readonly shown = computed(() =>
    matching(this.rows(), this.search(), this.namesOf).map((row, i) => ({ row, number: i + 1 })),
  );

  protected readonly rowOf = ({ row }: { row: T }) => row;

  /** What is searched: figures say too little. */
  private readonly namesOf = (row: T) => {
    const names = this.columns().filter(([, , tone], i) => this.isWhole(i) || tone === 'words');
    return [row, ...this.linesOf(row)].flatMap((line) => names.map((it) => this.write(line, it, '')));
  };

  /** Names take a line of their own. */
  protected readonly isWhole = (column: number) => column < (this.parts() ? 2 : 1);

  /** May go on in the next line after a stroke, not within a word. */
  protected readonly foldable = (heading: string) => heading.replaceAll('/', '/\u200b');

  protected readonly linesOf = (row: T) => this.parts()?.(row) ?? [row];

  protected write(row: T, [, of]: AreaColumn<T>, missing = '0') {
    return String(typeof of === 'function' ? (of(row) ?? '') : row[of] || missing);
  }
}
