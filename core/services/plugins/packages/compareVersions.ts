/** 1 when `a` is the newer one, -1 when `b` is. A piece that is missing or no plain number, as "3-beta", counts 0. */
export function compareVersions(a: unknown, b: unknown): number {
  const [left, right] = [toPieces(a), toPieces(b)];
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const difference = (left[index] || 0) - (right[index] || 0);
    if (difference) return Math.sign(difference);
  }
  return 0;
}

function toPieces(version: unknown): number[] {
  return String(version ?? '0')
    .split('.')
    .map(Number);
}
