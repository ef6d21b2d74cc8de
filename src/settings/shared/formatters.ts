/**
 * Turns byte counts and ratios into short texts, and picks the largest categories with their sizes
 * in the same form. Missing, negative or non-finite numbers give a placeholder instead of an
 * error.
 */
const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

/** Three digits where it can: "512 B", "1.50 KB", "11.7 MB". */
export function formatBytes(bytes?: number | null): string {
  if (!bytes || !Number.isFinite(bytes) || bytes < 0) return '0 B';
  // A unit is ten powers of two: 12,300,000 has a log2 of about 23.55, hence unit 2 and "11.7 MB".
  // The clamps keep fractions of a byte in B and what exceeds the table in TB.
  const unit = Math.max(0, Math.min(Math.floor(Math.log2(bytes) / 10), UNITS.length - 1));
  const value = bytes / 1024 ** unit;
  const decimals = value >= 100 || unit === 0 ? 0 : value >= 10 ? 1 : 2;
  return `${value.toFixed(decimals)} ${UNITS[unit]}`;
}

export function formatPercent(ratio?: number | null): string {
  if (typeof ratio !== 'number' || !Number.isFinite(ratio) || ratio < 0) return '--';
  const percent = ratio * 100;
  // Otherwise 0.04 percent would read "0.0%", just like nothing at all.
  if (percent > 0 && percent < 0.1) return '<0.1%';
  return `${percent < 10 ? percent.toFixed(1) : Math.round(percent)}%`;
}

/** The largest of the categories that take up any space. */
export function topUsageSegments(
  categories: readonly { readonly label: string; readonly sizeBytes?: number }[],
  count = 4,
): { readonly label: string; readonly value: string }[] {
  // `map` makes a new array, so the sort leaves the caller's order alone.
  return categories
    .map(({ label, sizeBytes = 0 }) => ({ label, sizeBytes }))
    .filter(({ sizeBytes }) => sizeBytes > 0)
    .sort((one, other) => other.sizeBytes - one.sizeBytes)
    .slice(0, count)
    .map(({ label, sizeBytes }) => ({ label, value: formatBytes(sizeBytes) }));
}
