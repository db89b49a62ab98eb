import type { Figure } from '@app/ui/figure-cards/figure-cards.component';
import type { Count, HandlerData } from './work-dashboard.records';

interface CardFigure extends Omit<Figure, 'tap'> {
  /** whether a tap on the figure opens the option's screen. If no figure does, a tap anywhere on the card opens it */
  opens?: boolean;
}

/** A line in the body of a card: figures, a row of a table, or a text. */
export interface CardLine {
  heading?: string;
  icon?: string;
  figures?: CardFigure[];
  cells?: (string | number)[];
  text?: string;
  /** whether a dotted line separates the figures from those above */
  apart?: true;
}

/** Turns the figures that the server sends for an option into the lines of its card. */
export type Lines = (data: HandlerData) => CardLine[];

/** How an option is shown on the dashboard. */
export interface OptionCard {
  icon: string;
  /** the lines, if the option is the only one in its category */
  single?: Lines;
  /** the lines, if the category has several options */
  grouped?: Lines;
  /** whether the title of a grouped option is below its lines */
  titleBelow?: true;
  /** the cases in which only a tap on the title opens the option's screen */
  titleOnly?: ('single' | 'grouped')[];
}

export type Value = Count | undefined;
type Cell = Omit<CardFigure, 'label'>;

/** Returns 0 if the count is missing. */
export const count = (value: Value) => value || 0;
/** Returns `a - b`, or 0 if that can't be calculated. Negative if more were counted than there are in total. */
export const difference = (a: Value, b: Value) => Number(a) - Number(b) || 0;
/** Keeps the server's value: unlike with `count()`, a missing count doesn't become 0. */
export const asSent = (value: Value): Cell => ({ value });
export const opens = (value: Value): Cell => ({ value: count(value), opens: true });
export const opensPair = (a: Value, b: Value): Cell => ({ value: `${count(a)} / ${count(b)}`, opens: true });

/** A count with its percentage of the total below it. */
export function withShare(part: Value, total: Value): Cell {
  const share = (Number(part) / Number(total)) * 100;
  return { value: count(part), note: Number.isFinite(share) ? `(${share.toFixed(2)}%)` : undefined };
}

export function line(figures: Record<string, Value | Cell>, more: CardLine = {}): CardLine {
  return {
    ...more,
    figures: Object.entries(figures).map(([label, value]) =>
      typeof value === 'object' && value ? { ...value, label } : { value: count(value), label },
    ),
  };
}

/** For options whose figures are a single row. If the server sends none, the lines are built from an empty row. */
export function firstRow<Row>(lines: (row: Partial<Row>) => CardLine[]): Lines {
  return (data) => lines(Array.isArray(data) ? (data[0] ?? {}) : {});
}

export function eachRow<Row>(lines: (row: Row) => CardLine[]): Lines {
  return (data) => (Array.isArray(data) ? data.flatMap((row: Row) => lines(row)) : []);
}
