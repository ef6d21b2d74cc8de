import { isEnabledSetting } from '../../../utils/isEnabledSetting';

/** Many models write "false" for false, which would count as true. Absent fields stay absent. */
export function readSwitches<Fields extends object>(
  fields: Fields,
  names: readonly (keyof Fields & string)[],
): { readonly [name: string]: boolean } {
  const given = names.filter((name) => name in fields);
  return Object.fromEntries(given.map((name) => [name, isEnabledSetting(fields[name])]));
}
