/** "v2.4.0-beta.1" becomes "2.4.0": a preview counts as the version that it leads to. */
export function normalizeVersion(version: unknown): string {
  const text = String(version ?? '').trim();
  return text.replace(/^v/i, '').replace(/-.*$/s, '');
}

/** Above 0 when `a` is the newer one. Missing parts count 0. */
export function compareVersions(a: unknown, b: unknown): number {
  const [left, right] = [toParts(a), toParts(b)];
  const length = Math.max(left.length, right.length);
  const differences = Array.from({ length }, (_, index) => (left[index] ?? 0) - (right[index] ?? 0));
  return differences.find((difference) => difference !== 0) ?? 0;
}

function toParts(version: unknown): number[] {
  return normalizeVersion(version)
    .split('.')
    .map((part) => Number.parseInt(part, 10) || 0);
}

/** The version in the address of a release's page; "" when it names none. */
export function extractVersionFromReleaseUrl(url: string): string {
  return normalizeVersion(/\/releases\/tag\/([^/?#]+)/i.exec(url)?.[1]);
}
