/**
 * Reads `--name=value` or `--name value` from a command line. The last one counts, as with other programs.
 * Undefined when the switch is missing or has no value.
 */
export function readSwitch(args: readonly string[], name: string): string | undefined {
  const flag = `--${name}`;
  const index = args.findLastIndex((arg) => arg === flag || arg.startsWith(`${flag}=`));
  const found = args[index];
  if (found === undefined) return undefined;

  const value = found === flag ? args[index + 1] : found.slice(flag.length + 1);
  const isNextSwitch = found === flag && value?.startsWith('--');
  return isNextSwitch ? undefined : value || undefined;
}
