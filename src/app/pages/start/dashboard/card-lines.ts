import type { Figure } from '@app/ui/figure-cards/figure-cards.component';
import type { Count, CardData } from './work-dashboard.records';

interface CardFigure extends Omit<Figure, 'onTap'> {
  /** whether a tap on this figure opens a screen */
  opensScreen?: boolean;
}

/** A line of a card: figures, a table row, or a text. */
export interface CardLine {
  heading?: string;
  icon?: string;
  figures?: CardFigure[];
  cells?: (string | number)[];
  text?: string;
  /** whether to draw a dotted line above the figures */
  hasLineAbove?: true;
}

/** Turns the server's figures into the lines of a card. */
export type LineBuilder = (data: CardData) => CardLine[];

/** How a kind of work is shown on the dashboard. */
export interface OptionCard {
  icon: string;
  /** lines if the kind of work has a card of its own */
  ownCard?: LineBuilder;
  /** lines if several kinds of work share a card */
  sharedCard?: LineBuilder;
  /** whether the title is below the `sharedCard` lines */
  isTitleBelow?: true;
  /** layouts in which only the title can be tapped */
  layoutsWithOnlyTitleTappable?: ('ownCard' | 'sharedCard')[];
}

export type OptionalCount = Count | undefined;
type UnlabelledFigure = Omit<CardFigure, 'label'>;

export const countOrZero = (value: OptionalCount) => value || 0;
export const difference = (a: OptionalCount, b: OptionalCount) => Number(a) - Number(b) || 0;
/** Unlike `countOrZero()`, doesn't turn a missing value into 0. */
export const countOrEmpty = (value: OptionalCount): UnlabelledFigure => ({ value });
export const tappableCount = (value: OptionalCount): UnlabelledFigure => ({
  value: countOrZero(value),
  opensScreen: true,
});
export const tappablePair = (a: OptionalCount, b: OptionalCount): UnlabelledFigure => ({
  value: `${countOrZero(a)} / ${countOrZero(b)}`,
  opensScreen: true,
});

/** Shows a count and its share of the total, such as "12 (34.00%)". */
export function countWithShare(part: OptionalCount, total: OptionalCount): UnlabelledFigure {
  const share = (Number(part) / Number(total)) * 100;
  return { value: countOrZero(part), note: Number.isFinite(share) ? `(${share.toFixed(2)}%)` : undefined };
}

export function figureLine(
  figures: Record<string, OptionalCount | UnlabelledFigure>,
  options: CardLine = {},
): CardLine {
  return {
    ...options,
    figures: Object.entries(figures).map(([label, value]) =>
      typeof value === 'object' && value ? { ...value, label } : { value: countOrZero(value), label },
    ),
  };
}

export function linesOfFirstRow<Row>(lines: (row: Partial<Row>) => CardLine[]): LineBuilder {
  return (data) => lines(Array.isArray(data) ? (data[0] ?? {}) : {});
}

export function linesOfEachRow<Row>(lines: (row: Row) => CardLine[]): LineBuilder {
  return (data) => (Array.isArray(data) ? data.flatMap((row: Row) => lines(row)) : []);
}
