/** For the name of a file, in UTC: "2025-03-05T10-20-30-123Z". Such names sort by their time. */
export function formatFileTime(moment: number): string {
  return new Date(moment).toISOString().replace(/[:.]/g, '-');
}

/** The same to the second: "2025-03-05T10-20-30". */
export function formatFileSecond(moment: number): string {
  return formatFileTime(moment).slice(0, 19);
}
