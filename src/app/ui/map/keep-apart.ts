const overlap = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom - 1 && b.top < a.bottom - 1;

/** Puts a name on the nearest line above or below its place where it covers nothing, if there is one; gives where. */
function place(name: HTMLElement, taken: readonly DOMRect[]): DOMRect[] {
  name.style.translate = '';
  const { x, y, width, height } = name.getBoundingClientRect();
  const below = height + (Number.parseFloat(name.style.bottom) || 0);
  const lines = Array.from({ length: taken.length + 1 }, (_, line) => line * height);
  const ways = lines.flatMap((way) => [-way, below + way]);
  const placed = ways.map((way) => new DOMRect(x, y + way, width, height));
  const free = placed.find((it) => !taken.some((other) => overlap(it, other)));
  if (!free) return [];
  name.style.translate = `0 ${free.y - y}px`;
  return [free];
}

/** Has names of pins cover neither pins nor each other, and names of areas no length of a wall. */
export function keepApart(map: HTMLElement) {
  const all = (them: string) => [...map.querySelectorAll<HTMLElement>(them)];
  const boxes = (them: string) => all(them).map((it) => it.getBoundingClientRect());
  const names = all('app-pin span');
  const taken = names.length ? boxes('app-pin img') : [];
  for (const name of names) taken.push(...place(name, taken));
  // Further from its middle, a name would stand on another area.
  const lengths = boxes('app-label span');
  for (const name of all('.leaflet-tooltip')) place(name, lengths);
}
