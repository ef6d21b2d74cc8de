/** Far more than anybody needs. What is much deeper could be stored, but never sent to a window again. */
const MAX_DEPTH = 100;

/** Whether lists and objects stand in each other on too many levels. */
export function isTooDeep(value: unknown, levels = MAX_DEPTH): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some((inner) => isTooDeep(inner, levels - 1));
}
