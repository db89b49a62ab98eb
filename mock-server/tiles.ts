/**
 * Draws the map of an invented town, tile by tile. The town has no end. Locations are in pixels at zoom level 18.
 */

type Point = readonly [x: number, y: number];

const MAX_ZOOM = 18;
/** Pixels from one lane to the next. Every fifth lane is a street, every fifth street a main road. */
const LANE_DISTANCE = 190;
const LANES_PER_STREET = 5;
const STREET_WIDTHS = [15, 26, 40];

interface Colours {
  ground: { park: string; pond: string; houses: string };
  house: string;
  kerb: string;
  /** Colours of lanes, streets and main roads. */
  roads: [string, string, string];
}

const MAP_COLOURS: Colours = {
  ground: { park: '#d5e7c6', pond: '#b5d6e6', houses: '#f2efe8' },
  house: '#e5dfd2',
  kerb: '#dcd6c9',
  roads: ['#ffffff', '#ffffff', '#fbe3a6'],
};

/** The colours of satellite pictures. */
export const SATELLITE_COLOURS: Colours = {
  ground: { park: '#3f5a34', pond: '#2f4a55', houses: '#6f6a52' },
  house: '#a89c8a',
  kerb: '#57523f',
  roads: ['#8d8776', '#8f8b80', '#9a968c'],
};
const HOUSES = [0.14, 0.42, 0.7].flatMap((u) => [0.16, 0.56].map((v) => [u, v]));

/** Returns a pseudo-random number from 0 to 1, always the same for the same arguments. */
function pseudoRandom(a: number, b: number, c: number): number {
  const x = Math.sin(a * 127.1 + b * 311.7 + c * 74.7) * 43758.5453;
  return x - Math.floor(x);
}

/** Bends the grid of streets, so that it looks like an old town. */
function distort([x, y]: Point): Point {
  let [dx, dy] = [0, 0];
  for (let size = LANE_DISTANCE * LANES_PER_STREET; size < 1e6; size *= LANES_PER_STREET) {
    dx += size * 0.12 * Math.sin(y / size);
    dy += size * 0.12 * Math.sin(x / size + size);
  }
  return [x + dx, y + dy];
}

function undistort([x, y]: Point): Point {
  let from: Point = [x, y];
  for (let i = 0; i < 20; i++) {
    const [bentX, bentY] = distort(from);
    from = [from[0] + x - bentX, from[1] + y - bentY];
  }
  return from;
}

/** Returns what is on a block: `houses`, a park or a pond. */
function groundAt(level: number, i: number, j: number): keyof Colours['ground'] {
  if (level > 4) return 'houses';
  const drawn = pseudoRandom(i, j, level + 3);
  if (drawn < 0.05) return 'park';
  if (drawn > 0.985) return 'pond';
  return groundAt(level + 1, Math.floor(i / LANES_PER_STREET), Math.floor(j / LANES_PER_STREET));
}

const line = (...points: Point[]) => `M${points.map((point) => point.map((n) => n.toFixed(1))).join('L')}`;
const area = (colour: string, ...corners: Point[]) =>
  `<path fill="${colour}" stroke="${colour}" d="${line(...corners)}z"/>`;

/** Draws the houses of a block with these four corners. */
function drawHouses(colour: string, i: number, j: number, [a, b, c, d]: Point[]): string {
  const within = (u: number, v: number): Point => {
    const mix = (n: 0 | 1) => (1 - v) * ((1 - u) * a[n] + u * b[n]) + v * ((1 - u) * d[n] + u * c[n]);
    return [mix(0), mix(1)];
  };
  return HOUSES.map(([u, v]) => {
    const right = u + 0.16 + pseudoRandom(i, j, u) * 0.1;
    const below = v + 0.16 + pseudoRandom(i, j, v + 1) * 0.14;
    return area(colour, within(u, v), within(right, v), within(right, below), within(u, below));
  }).join('');
}

export function drawTile(zoom: number, column: number, row: number, colours = MAP_COLOURS): string {
  const scale = 2 ** (zoom - MAX_ZOOM);
  let level = 0;
  while (LANE_DISTANCE * LANES_PER_STREET ** level * scale < 20) level++;
  const gap = LANE_DISTANCE * LANES_PER_STREET ** level;

  const crossing = (i: number, j: number): Point => {
    const [n, m] = [i * LANES_PER_STREET ** level, j * LANES_PER_STREET ** level];
    const [x, y] = distort([
      (n + pseudoRandom(n, m, 1) * 0.35) * LANE_DISTANCE,
      (m + pseudoRandom(n, m, 2) * 0.35) * LANE_DISTANCE,
    ]);
    return [x * scale - column * 256, y * scale - row * 256];
  };

  // Draws all blocks that might overlap the tile.
  const middle = undistort([((column + 0.5) * 256) / scale, ((row + 0.5) * 256) / scale]);
  const reach = Math.ceil(180 / (gap * scale)) + 1;
  const [columns, rows] = middle.map((n) =>
    Array.from({ length: 2 * reach + 1 }, (_, i) => Math.floor(n / gap) - reach + i),
  );

  const areas: string[] = [];
  /** The paths of the roads on the tile, from the smallest roads to the largest. */
  const roads: string[][] = [[], [], []];
  const rank = (n: number) => (n % LANES_PER_STREET ? 0 : n % LANES_PER_STREET ** 2 ? 1 : 2);
  for (const i of columns) {
    for (const j of rows) {
      const corners = [crossing(i, j), crossing(i + 1, j), crossing(i + 1, j + 1), crossing(i, j + 1)];
      const kind = groundAt(level, i, j);
      if (kind !== 'houses') areas.push(area(colours.ground[kind], ...corners));
      else if (zoom > 16) areas.push(drawHouses(colours.house, i, j, corners));

      const isOpen =
        groundAt(level + 1, Math.floor(i / LANES_PER_STREET), Math.floor(j / LANES_PER_STREET)) !== 'houses';
      const hasRoad = (n: number, side: number) => rank(n) || (!isOpen && pseudoRandom(i, j, side) > 0.15);
      if (hasRoad(j, 8)) roads[rank(j)].push(line(corners[0], corners[1]));
      if (hasRoad(i, 9)) roads[rank(i)].push(line(corners[0], corners[3]));
    }
  }

  const width = (rank: number) => Math.max(STREET_WIDTHS[rank] * scale, 2 + rank * 1.5);
  const stroke = (ways: string[], colour: string, width: number) =>
    `<path stroke="${colour}" stroke-width="${width.toFixed(1)}" d="${ways.join('')}"/>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256" width="256" height="256">
<path fill="${colours.ground.houses}" d="M0 0H256V256H0z"/>
${areas.join('')}
<g fill="none" stroke-linecap="round">
${roads.map((ways, rank) => stroke(ways, colours.kerb, width(rank) + 1.5)).join('')}
${roads.map((ways, rank) => stroke(ways, colours.roads[rank], width(rank))).join('')}
</g>
</svg>`;
}
