// For what the page may forget: a full or forbidden storage costs only the memory of it.

/** Null for what isn't there, or is damaged. */
export function readStored(name: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(name) ?? 'null');
  } catch {
    return null;
  }
}

export function writeStored(name: string, value: unknown): void {
  try {
    localStorage.setItem(name, JSON.stringify(value));
  } catch (error) {
    console.warn(`[store] ${name} 无法保存:`, error);
  }
}
