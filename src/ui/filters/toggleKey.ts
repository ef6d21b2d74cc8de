/** Adds the key at the end, or takes it away. */
export function toggleKey<Key>(keys: readonly Key[], key: Key): readonly Key[] {
  return keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key];
}
