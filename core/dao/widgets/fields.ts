import { fieldsOf } from '../../../common/isRecord';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

/** What a widget stores in a record, without the system's own members. */
export type RecordFields = Readonly<Record<string, unknown>>;

/** Text that doesn't hold an object reads as an empty one. */
export function parseFields(text: string): RecordFields {
  return fieldsOf(jsonOrNothing(text));
}

/** Names that begin with an underscore belong to the system. */
export function cleanFields(given: RecordFields): RecordFields {
  return Object.fromEntries(
    Object.entries(given).filter(([name, value]) => !name.startsWith('_') && value !== undefined),
  );
}

/** Lays a patch over the fields, or puts it in their place. A field that is null afterwards is gone. */
export function patchFields(stored: RecordFields, patch: RecordFields, replace: boolean): RecordFields {
  const merged = { ...(replace ? {} : stored), ...cleanFields(patch) };
  return Object.fromEntries(Object.entries(merged).filter(([, value]) => value !== null));
}
