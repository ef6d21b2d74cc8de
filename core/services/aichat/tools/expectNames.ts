/**
 * Refuses what would be passed over, with the names that are known: words under another name would be lost, and a date that
 * is called `deadline` would be none.
 */
export function expectNames(
  tool: string,
  given: object,
  names: readonly string[],
  alsoRead: readonly string[],
) {
  const known = [...names, ...alsoRead];
  const unknown = Object.entries(given).flatMap(([name, value]) =>
    !value || known.includes(name) ? [] : name,
  );
  if (unknown.length > 0)
    throw new Error(`${tool} 没有参数 ${unknown.join('、')}，可用的参数有：${names.join('、')}`);
}
