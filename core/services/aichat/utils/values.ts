export function isEnabledSetting(value: unknown): boolean {
  return value === true || value === 'true' || value === 1 || value === '1';
}

/** The text itself when it is no JSON. */
export function safeJsonParse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
