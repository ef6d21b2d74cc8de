/** The names in a JSON list, or in a text parted by commas of either width. */
export function parseIdList(value: string | null | undefined): string[] {
  const text = value ?? '';
  return (
    readJsonList(text) ??
    text
      .split(/[,，]/)
      .map((part) => part.trim())
      .filter((part) => part !== '')
  );
}

function readJsonList(text: string): string[] | null {
  if (!text.trimStart().startsWith('[')) return null;
  try {
    const list: unknown = JSON.parse(text);
    return Array.isArray(list) ? list.map(String) : null;
  } catch {
    return null; // A name may begin with a bracket.
  }
}
