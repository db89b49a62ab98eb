import type { Figure } from '@app/ui/figure-cards/figure-cards.component';
import type { Count, HandlerData } from './work-dashboard.records';

interface CardFigure extends Omit<Figure, 'tap'> {
  /** whether a tap on this figure opens a screen. If a card has no such figure, a tap anywhere on it does */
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
  /** returns the lines to show if the option has a card of its own */
  single?: Lines;
  /** returns the lines to show if the option shares a card with others */
  grouped?: Lines;
  /** whether the title is below the lines if the option shares a card with others */
  titleBelow?: true;
  /** the layouts in which only the title can be tapped, not the whole card */
  titleOnly?: ('single' | 'grouped')[];
}

export type Value = Count | undefined;
type Cell = Omit<CardFigure, 'label'>;

export const count = (value: Value) => value || 0;
/** Returns `a - b`, or 0 if the result isn't a number. It is negative if, for example, 16 of 15 staff are present. */
export const difference = (a: Value, b: Value) => Number(a) - Number(b) || 0;
/** Shows the server's value, or "–" if there is none. `count()` would show 0. */
export const asSent = (value: Value): Cell => ({ value });
export const opens = (value: Value): Cell => ({ value: count(value), opens: true });
export const opensPair = (a: Value, b: Value): Cell => ({ value: `${count(a)} / ${count(b)}`, opens: true });

/** Shows a count and its share of the total, such as "12 (34.00%)". */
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
