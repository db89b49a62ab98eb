import { MOVABLE_PIN } from './handle-drags';

const doOverlap = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom - 1 && b.top < a.bottom - 1;

const boundsOf = (element: HTMLElement) => element.getBoundingClientRect();

function moveToFreeSpot(text: HTMLElement, offsets: readonly number[], taken: readonly DOMRect[]): DOMRect[] {
  const { x, y, width, height } = boundsOf(text);
  const placed = offsets.map((offset) => new DOMRect(x, y + offset, width, height));
  const free = placed.find((it) => !taken.some((other) => doOverlap(it, other)));
  text.style.visibility = free ? '' : 'hidden';
  if (free && free.y !== y) text.style.translate = `0 ${free.y - y}px`;
  return free ? [free] : [];
}

function offsetsToTry(name: HTMLElement, count: number): number[] {
  const { height } = boundsOf(name);
  const below = height + Number.parseFloat(name.style.bottom);
  return Array.from({ length: count }, (_, line) => [-line * height, below + line * height]).flat();
}

/** Moves the texts on a map so that they don't cover each other. Hides those without room. */
export function keepTextsApart(map: HTMLElement) {
  const all = (selector: string) => [...map.querySelectorAll<HTMLElement>(selector)];
  const [pinNames, areaNames, lengths] = ['app-pin span', '.leaflet-tooltip', 'app-label span'].map(all);
  const corners = all(`${MOVABLE_PIN} .centred img`).map(boundsOf);
  for (const name of [...pinNames, ...areaNames]) name.style.translate = '';

  const taken = pinNames.length ? all('app-pin img').map(boundsOf) : [];
  for (const name of pinNames)
    taken.push(...moveToFreeSpot(name, offsetsToTry(name, taken.length + 1), taken));
  const lengthBoxes = lengths.map(boundsOf);
  const isZoomedIn =
    lengthBoxes.length > 0 &&
    !lengthBoxes.some((it, i) => lengthBoxes.slice(i + 1).some((other) => doOverlap(it, other)));
  for (const name of areaNames) {
    const { height } = boundsOf(name);
    // Move names only when zoomed in: otherwise they would end up on another area.
    const free = isZoomedIn
      ? moveToFreeSpot(name, [0, -height, height], [...taken, ...corners, ...lengthBoxes])
      : [];
    taken.push(...(free.length ? free : moveToFreeSpot(name, [0], [...taken, ...corners])));
  }
  for (const length of lengths) taken.push(...moveToFreeSpot(length, [0], taken));
}
