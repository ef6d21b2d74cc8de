/** `info` is the language, with any words behind it. Code may hold fences of its own: the one around it must be longer. */
export function fenceCode(code: string, info = ''): string {
  const sign = info.includes('`') ? '~' : '`';
  const runs = code.match(new RegExp(`${sign}{3,}`, 'g')) ?? [];
  const fence = sign.repeat(runs.reduce((length, run) => Math.max(length, run.length + 1), 3));
  return `${fence}${info.startsWith(sign) ? ' ' : ''}${info}\n${code && `${code}\n`}${fence}`;
}
