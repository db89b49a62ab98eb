import type { Figure } from '@app/ui/figure-cards/figure-cards.component';
import type { Count, HandlerData } from './work-dashboard.records';

interface CardFigure extends Omit<Figure, 'tap'> {
  /** whether a tap on this figure opens the option's screen. Without such a figure, the whole card can be tapped */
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
  /** returns the card's lines if the option is the only one in its category */
  single?: Lines;
  /** returns the card's lines if the category has several options */
  grouped?: Lines;
  /** whether the title is below the lines, if the category has several options */
  titleBelow?: true;
  /** the layouts in which only the title can be tapped, not the whole card */
  titleOnly?: ('single' | 'grouped')[];
}

export type Value = Count | undefined;
type Cell = Omit<CardFigure, 'label'>;

export const count = (value: Value) => value || 0;
/** Returns `a - b`, or 0 if the result isn't a number. It is negative if, for example, 16 of 15 staff are present. */
export const difference = (a: Value, b: Value) => Number(a) - Number(b) || 0;
/** Shows the server's value. Unlike with `count()`, a missing one appears as "–" instead of 0. */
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

/** Builds a card's lines from the first row that the server sends. If it sends none, `lines` gets an empty row. */
export function firstRow<Row>(lines: (row: Partial<Row>) => CardLine[]): Lines {
  return (data) => lines(Array.isArray(data) ? (data[0] ?? {}) : {});
}

export function eachRow<Row>(lines: (row: Row) => CardLine[]): Lines {
  return (data) => (Array.isArray(data) ? data.flatMap((row: Row) => lines(row)) : []);
}
