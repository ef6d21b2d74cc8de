/** "*.example.org" stands for that domain and all names below it. */
export function hostAllowed(host: string, patterns: readonly string[]): boolean {
  return patterns.some((pattern) =>
    pattern.startsWith('*.') ? `.${host}`.endsWith(pattern.slice(1)) : host === pattern,
  );
}
