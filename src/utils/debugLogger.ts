/** Asked anew for each line, so that switching works at once. */
export function isDebugEnabled(): boolean {
  try {
    return localStorage.getItem('debug') === 'true';
  } catch {
    return false; // Frames without an origin of their own have no storage.
  }
}

/** What only a developer wants to read appears while local storage holds "true" under "debug". */
export const debugLogger = {
  debug: (...values: readonly unknown[]): void => {
    if (isDebugEnabled()) console.log('[DEBUG]', ...values);
  },
  log: (...values: readonly unknown[]): void => {
    if (isDebugEnabled()) console.log(...values);
  },
  warn: (...values: readonly unknown[]): void => console.warn(...values),
  error: (...values: readonly unknown[]): void => console.error(...values),
};
