/** Names as the guide lists them, some with a word of explanation. */
export function listed<Name extends string>(
  names: readonly Name[],
  meanings?: Readonly<Partial<Record<Name, string>>>,
): string {
  return names.map((name) => `\`${name}\`${meanings?.[name] ? `（${meanings[name]}）` : ''}`).join('、');
}
