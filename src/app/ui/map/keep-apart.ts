const overlap = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom - 1 && b.top < a.bottom - 1;

/** Puts each pin's name on the nearest line above or below the pin where it covers no pin and no other name. */
export function keepApart(map: HTMLElement) {
  const names = map.querySelectorAll<HTMLElement>('app-pin span');
  if (!names.length) return;
  const taken = [...map.querySelectorAll('app-pin img')].map((it) => it.getBoundingClientRect());
  for (const name of names) {
    name.style.translate = '';
    const { x, y, width, height } = name.getBoundingClientRect();
    const below = height + Number.parseFloat(name.style.bottom);
    const ways = taken.flatMap((_, line) => [-line * height, below + line * height]);
    const placed = ways.map((way) => new DOMRect(x, y + way, width, height));
    const free = placed.find((it) => !taken.some((other) => overlap(it, other)));
    if (!free) continue;
    name.style.translate = `0 ${free.y - y}px`;
    taken.push(free);
  }
}
