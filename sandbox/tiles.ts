/** A drawn map: the same streets, park and lake on every tile, so that a position looks like a place. */
export function tile(z: number, x: number, y: number): string {
  const lake = (x + y) % 5 === 0;
  const park = (x * 3 + y) % 4 === 0;
  const streets = z > 13 ? 'M0 64H256M0 192H256M64 0V256M192 0V256' : 'M0 128H256M128 0V256';
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256" width="256" height="256">
<path fill="#f2efe6" d="M0 0H256V256H0z"/>
${park ? '<path fill="#cfe6bf" d="M76 76H180V180H76z"/>' : ''}
${lake ? '<ellipse cx="128" cy="128" rx="46" ry="34" fill="#a9d3e8"/>' : ''}
<path stroke="#fff" stroke-width="14" d="${streets}"/>
<path stroke="#ffd98a" stroke-width="20" d="M0 ${y % 3 ? -40 : 128}H256"/>
</svg>`;
}
