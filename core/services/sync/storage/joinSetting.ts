import { isRecord } from '../../../../common/isRecord';
import { joinValues } from '../../../utils/joining/joinValues';
import { joinNames } from '../../../utils/joining/joinWords';
import type { States } from '../../../utils/joining/states';
import { DEFAULT_SHORTCUTS } from '../../../utils/shortcutUtils';
import { CLIPPER_SETTING_KEYS } from '../../clipper/clipperSettings';
import { FILE_TYPES } from '../../externalFiles/fileTypes';
import { type Dated, joinDated } from '../joinDated';

type Table = object | string;
type DatedTable = Dated<Table>;

const ALL_FILE_TYPES = FILE_TYPES.map(({ id }) => id).join(',');

/** Lists that are stored as a text. */
const NAME_LISTS: ReadonlySet<string> = new Set([
  ...['openable_file_types', 'openable_file_types_known'],
  CLIPPER_SETTING_KEYS.defaultTags,
]);

/** What was there before the first change of such a setting stored it. */
const INITIAL: ReadonlyMap<string, Table> = new Map<string, Table>([
  ['shortcuts', DEFAULT_SHORTCUTS],
  ['openable_file_types', ALL_FILE_TYPES],
  ['openable_file_types_known', ALL_FILE_TYPES],
]);

/** Whether the setting is a table or a list, of which each side can have changed another entry. */
export function isTable(key: string, value: unknown): value is Table {
  return NAME_LISTS.has(key) ? typeof value === 'string' : typeof value === 'object' && value !== null;
}

/** The stored times are whole seconds. */
const STEP = 1000;

/** Joins two states of a table entry by entry. `agreed` is what both last had, where that is known. */
export function joinSetting(
  key: string,
  agreed: Dated<unknown> | undefined,
  sides: readonly [DatedTable, DatedTable],
): DatedTable {
  // A server that was put back, or an earlier edition, has an older state and not a change.
  const [first, second] = sides;
  if (agreed && first.time < agreed.time) return second;
  if (agreed && second.time < agreed.time) return first;

  const base = agreed?.value ?? INITIAL.get(key);
  return joinDated(isTable(key, base) ? base : undefined, sides, (states) => joinTables(key, states), STEP);
}

function joinTables(key: string, states: States<Table>): Table {
  const { base, earlier, later } = states;
  if (NAME_LISTS.has(key)) {
    return joinNames({ base: String(base ?? ''), earlier: String(earlier), later: String(later) });
  }
  // Who hides an entry of a menu stores the others. Without their former list, both together would bring it back.
  const isChoice = [earlier, later].every((list) => Array.isArray(list) && !list.some(isRecord));
  if (isChoice && base === undefined) return later;
  const joined = joinValues(states);
  return isTable(key, joined) ? joined : later;
}
