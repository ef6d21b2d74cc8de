/** An id for what this page begins: the time, and four characters of chance. */
export function makeId(): string {
  const chance = Math.floor(Math.random() * 36 ** 4);
  return Date.now().toString(36) + chance.toString(36).padStart(4, '0');
}
