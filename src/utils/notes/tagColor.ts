const NAMELESS = '#1976d2';

/** A tag has the same colour wherever it shows. */
export function tagColor(name: string | null | undefined): string {
  if (!name) return NAMELESS;
  const hash = Math.abs(hashName(name));
  return `hsl(${hash % 360}, ${60 + (hash % 20)}%, ${45 + (hash % 10)}%)`;
}

/** Only the shift works on 32 bits. Cutting the sum to them as well would give long names other colours. */
function hashName(name: string): number {
  let hash = 0;
  for (let at = 0; at < name.length; at++) hash = name.charCodeAt(at) + ((hash << 5) - hash);
  return hash;
}
