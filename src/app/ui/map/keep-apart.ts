import { PIN } from './share-drags';

const overlap = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom - 1 && b.top < a.bottom - 1;

const boxOf = (element: HTMLElement) => element.getBoundingClientRect();

/** Moves a text up or down by the first of some ways that has it cover nothing, or hides it; gives where it is. */
function place(text: HTMLElement, ways: readonly number[], taken: readonly DOMRect[]): DOMRect[] {
  const { x, y, width, height } = boxOf(text);
  const placed = ways.map((way) => new DOMRect(x, y + way, width, height));
  const free = placed.find((it) => !taken.some((other) => overlap(it, other)));
  text.style.visibility = free ? '' : 'hidden';
  if (free && free.y !== y) text.style.translate = `0 ${free.y - y}px`;
  return free ? [free] : [];
}

/** Lines above and below the name of a pin, the nearest first. */
function linesAround(name: HTMLElement, count: number): number[] {
  const { height } = boxOf(name);
  const below = height + Number.parseFloat(name.style.bottom);
  return Array.from({ length: count }, (_, line) => [-line * height, below + line * height]).flat();
}

/**
 * Has no text on a map cover another one, nor names of pins a pin, nor names of areas a corner that can be moved. What
 * finds no room is hidden.
 */
export function keepApart(map: HTMLElement) {
  const all = (them: string) => [...map.querySelectorAll<HTMLElement>(them)];
  const [pins, areas, lengths] = ['app-pin span', '.leaflet-tooltip', 'app-label span'].map(all);
  const corners = all(`${PIN} .centred img`).map(boxOf);
  for (const name of [...pins, ...areas]) name.style.translate = '';

  const taken = pins.length ? all('app-pin img').map(boxOf) : [];
  for (const name of pins) taken.push(...place(name, linesAround(name, taken.length + 1), taken));
  const walls = lengths.map(boxOf);
  const isNear =
    walls.length > 0 && !walls.some((it, i) => walls.slice(i + 1).some((other) => overlap(it, other)));
  for (const name of areas) {
    const { height } = boxOf(name);
    const free = isNear ? place(name, [0, -height, height], [...taken, ...corners, ...walls]) : [];
    // From afar, a line further the name would stand on another area: there, rather lengths go.
    taken.push(...(free.length ? free : place(name, [0], [...taken, ...corners])));
  }
  for (const length of lengths) taken.push(...place(length, [0], taken));
}
