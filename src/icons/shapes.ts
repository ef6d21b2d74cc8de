/** Outlines for glyphs on the 24 × 24 grid. One inside another cuts an opening, because glyphs are filled by the even-odd rule. */

export type Point = readonly [x: number, y: number];

/** All corners alike, or one radius for each, clockwise from the upper left. */
export function roundRect(
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number | readonly number[],
): string {
  const right = x + width;
  const bottom = y + height;
  return polygon(
    [
      [x, y],
      [right, y],
      [right, bottom],
      [x, bottom],
    ],
    radius,
  );
}

export function circle(x: number, y: number, radius: number): string {
  const arc = `A${svg(radius)} ${svg(radius)} 0 1 0`;
  return `M${at([x - radius, y])}${arc} ${at([x + radius, y])}${arc} ${at([x - radius, y])}Z`;
}

/** A shape with rounded corners, all alike or one radius for each corner. */
export function polygon(corners: readonly Point[], radius: number | readonly number[]): string {
  const parts = corners.map((corner, index) => {
    const before = corners.at(index - 1) ?? corner;
    const after = corners[(index + 1) % corners.length] ?? corner;
    const wanted = typeof radius === 'number' ? radius : (radius[index] ?? 0);
    // An arc that touches both sides starts this far from the corner.
    const halfAngle = angleBetween(corner, before, after) / 2;
    const longest = Math.min(distance(corner, before), distance(corner, after)) / 2;
    const reach = Math.min(wanted / Math.tan(halfAngle), longest);
    const arcRadius = reach * Math.tan(halfAngle);
    const start = towards(corner, before, reach);
    const end = towards(corner, after, reach);
    const sweep = cross(before, corner, after) > 0 ? 1 : 0;
    const arc = `A${svg(arcRadius)} ${svg(arcRadius)} 0 0 ${sweep} ${at(end)}`;
    return `${index === 0 ? 'M' : 'L'}${at(start)}${reach > 0 ? arc : ''}`;
  });
  return `${parts.join('')}Z`;
}

/** The outline of a stroke with round ends and bends, for lines that are cut out of a shape. */
export function stroke(width: number, ...points: readonly Point[]): string {
  const half = width / 2;
  const there = sideOf(points, half);
  const back = sideOf([...points].reverse(), half);
  const roundTheEnd = `A${svg(half)} ${svg(half)} 0 0 1 `;
  return `M${there}${roundTheEnd}${back}${roundTheEnd}${there.split(/[LA]/)[0]}Z`;
}

/** The line beside a polyline, at its left as one walks along it. */
function sideOf(points: readonly Point[], gap: number): string {
  const beside = ([x, y]: Point, [dx, dy]: Point) => at([x + dy * gap, y - dx * gap]);
  const parts: string[] = [];
  for (const [index, point] of points.entries()) {
    const before = points[index - 1];
    const after = points[index + 1];
    const arriving = before && direction(before, point);
    const leaving = after && direction(point, after);
    if (arriving && leaving) parts.push(bend(point, arriving, leaving, gap, beside));
    else parts.push(beside(point, arriving ?? leaving ?? [1, 0]));
  }
  return parts.join('L');
}

function bend(
  [x, y]: Point,
  arriving: Point,
  leaving: Point,
  gap: number,
  beside: (point: Point, direction: Point) => string,
): string {
  const [ax, ay] = arriving;
  const [bx, by] = leaving;
  const turnsAway = ax * by - ay * bx > 0;
  if (turnsAway) {
    return `${beside([x, y], arriving)}A${svg(gap)} ${svg(gap)} 0 0 1 ${beside([x, y], leaving)}`;
  }
  // On the inner side both lines meet on the bisector, further in the sharper the bend.
  const scale = gap / (1 + ax * bx + ay * by);
  return at([x + (ay + by) * scale, y - (ax + bx) * scale]);
}

function distance([ax, ay]: Point, [bx, by]: Point): number {
  return Math.hypot(bx - ax, by - ay);
}

function direction(from: Point, to: Point): Point {
  const length = distance(from, to);
  return [(to[0] - from[0]) / length, (to[1] - from[1]) / length];
}

function towards(from: Point, to: Point, length: number): Point {
  const [x, y] = direction(from, to);
  return [from[0] + x * length, from[1] + y * length];
}

function cross(a: Point, b: Point, c: Point): number {
  return (b[0] - a[0]) * (c[1] - b[1]) - (b[1] - a[1]) * (c[0] - b[0]);
}

function angleBetween(corner: Point, a: Point, b: Point): number {
  const [ax, ay] = direction(corner, a);
  const [bx, by] = direction(corner, b);
  return Math.acos(Math.min(1, Math.max(-1, ax * bx + ay * by)));
}

function at([x, y]: Point): string {
  return `${svg(x)} ${svg(y)}`;
}

function svg(length: number): string {
  return String(Math.round(length * 100) / 100);
}
