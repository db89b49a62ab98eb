import type { Figure } from '@app/ui/figure-cards/figure-cards.component';
import type { Count, HandlerData } from './work-dashboard.records';

/** A figure of a card; where some `open` the option's screen, the others of that card don't. */
interface CardFigure extends Omit<Figure, 'tap'> {
  opens?: boolean;
}

/** One part of a card's body: figures, a row of a table below figures, or a text. */
export interface CardLine {
  heading?: string;
  icon?: string;
  figures?: CardFigure[];
  cells?: (string | number)[];
  text?: string;
  /** whether a line parts its figures from those above */
  apart?: true;
}

/** What a card makes of an option's figures. */
export type Lines = (data: HandlerData) => CardLine[];

/** What stands for an option that is the only one of its category, and of one among several. */
export interface OptionCard {
  icon: string;
  single?: Lines;
  grouped?: Lines;
  /** ... which stands above its title */
  titleBelow?: true;
  /** Where a tap on its body opens nothing. */
  titleOnly?: ('single' | 'grouped')[];
}

export type Value = Count | undefined;
type Cell = Omit<CardFigure, 'label'>;

/** 0 stands for every count that isn't there. */
export const count = (value: Value) => value || 0;
/** Negative when more were counted than there are. */
export const difference = (a: Value, b: Value) => Number(a) - Number(b) || 0;
/** Blank when it isn't there. */
export const asSent = (value: Value): Cell => ({ value });
export const opens = (value: Value): Cell => ({ value: count(value), opens: true });
export const opensPair = (a: Value, b: Value): Cell => ({ value: `${count(a)} / ${count(b)}`, opens: true });

/** The share of the whole, below the figure. */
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

/** Most options send one row of figures, without any when there is nothing to count. */
export function firstRow<Row>(lines: (row: Partial<Row>) => CardLine[]): Lines {
  return (data) => lines(Array.isArray(data) ? (data[0] ?? {}) : {});
}

export function eachRow<Row>(lines: (row: Row) => CardLine[]): Lines {
  return (data) => (Array.isArray(data) ? data.flatMap((row: Row) => lines(row)) : []);
}
