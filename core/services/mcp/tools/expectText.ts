/** Refuses what the database would turn into another text, such as 5 into "5.0". Absent fields are fine. */
export function expectText<Fields extends object>(
  fields: Fields,
  names: readonly (keyof Fields & string)[],
): void {
  for (const name of names) {
    const value: unknown = fields[name] ?? '';
    if (typeof value !== 'string') throw new Error(`${name} 必须是文本`);
  }
}
