/** A rectangle from its upper left corner, its corners rounded by `radius`. */
export function frame(x: number, y: number, width: number, height: number, radius: number) {
  const corner = (dx: number, dy: number) => `a${radius} ${radius} 0 0 1 ${dx} ${dy}`;
  const across = width - 2 * radius;
  const down = height - 2 * radius;
  return [
    `M${x + radius} ${y}h${across}${corner(radius, radius)}`,
    `v${down}${corner(-radius, radius)}h${-across}${corner(-radius, -radius)}v${-down}${corner(radius, -radius)}z`,
  ].join('');
}

export const ellipse = (x: number, y: number, radiusX: number, radiusY: number) =>
  `M${x - radiusX} ${y}a${radiusX} ${radiusY} 0 1 0 ${2 * radiusX} 0a${radiusX} ${radiusY} 0 1 0 ${-2 * radiusX} 0z`;

/** Circles of one radius around each of the centres. */
export const circles = (radius: number, ...centres: [x: number, y: number][]) =>
  centres.map(([x, y]) => ellipse(x, y, radius, radius)).join('');

/** A wheel with six rounded teeth, one of them pointing right. */
export function cog(x: number, y: number, radius: number) {
  const at = (degrees: number, distance: number) => {
    const angle = (degrees * Math.PI) / 180;
    return `${(x + distance * Math.cos(angle)).toFixed(2)} ${(y + distance * Math.sin(angle)).toFixed(2)}`;
  };
  const valley = 0.78 * radius;
  const teeth = [0, 60, 120, 180, 240, 300].map(
    tooth =>
      `${at(tooth - 19, valley)}Q${at(tooth - 14, radius)} ${at(tooth - 5, radius)}L${at(tooth + 5, radius)}` +
      `Q${at(tooth + 14, radius)} ${at(tooth + 19, valley)}`,
  );
  return `M${teeth.join('L')}z`;
}
