import type { Figure } from '@app/ui/figure-cards/figure-cards.component';
import type { Count, HandlerData } from './work-dashboard.records';

interface CardFigure extends Omit<Figure, 'onTap'> {
  /** whether a tap on this figure opens a screen */
  opens?: boolean;
}

/** A line of a card: figures, a table row, or a text. */
export interface CardLine {
  heading?: string;
  icon?: string;
  figures?: CardFigure[];
  cells?: (string | number)[];
  text?: string;
  /** whether to draw a dotted line above the figures */
  apart?: true;
}

/** Turns the server's figures into the lines of a card. */
export type Lines = (data: HandlerData) => CardLine[];

/** How a kind of work is shown on the dashboard. */
export interface OptionCard {
  icon: string;
  /** lines if the kind of work has a card of its own */
  single?: Lines;
  /** lines if several kinds of work share a card */
  grouped?: Lines;
  /** whether the title is below the `grouped` lines */
  titleBelow?: true;
  /** layouts in which only the title can be tapped */
  titleOnly?: ('single' | 'grouped')[];
}

export type Value = Count | undefined;
type Cell = Omit<CardFigure, 'label'>;

export const count = (value: Value) => value || 0;
export const difference = (a: Value, b: Value) => Number(a) - Number(b) || 0;
/** Unlike `count()`, doesn't turn a missing value into 0. */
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

export function firstRow<Row>(lines: (row: Partial<Row>) => CardLine[]): Lines {
  return (data) => lines(Array.isArray(data) ? (data[0] ?? {}) : {});
}

export function eachRow<Row>(lines: (row: Row) => CardLine[]): Lines {
  return (data) => (Array.isArray(data) ? data.flatMap((row: Row) => lines(row)) : []);
}
