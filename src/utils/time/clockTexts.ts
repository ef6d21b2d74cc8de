export function twoDigits(number: number): string {
  return String(number).padStart(2, '0');
}

/** Whole seconds as "3:07". The minutes go on beyond the hour. */
export function formatElapsed(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}
