import type { RemoteRecord, WidgetSyncRecord } from '../../../dao/widgets/syncRecords';
import { joinFields } from '../../../utils/joining/joinFields';
import { joinValues } from '../../../utils/joining/joinValues';
import { joinTitles } from '../../../utils/joining/joinWords';
import type { States } from '../../../utils/joining/states';
import { type Dated, joinDated } from '../joinDated';
import { recogniseWords } from './recogniseWords';

type Content = Required<Pick<RemoteRecord, 'collection' | 'fields' | 'sort_key' | 'is_deleted'>>;

/** What a record has on each device, whichever edition wrote it. */
export type SharedRecord = RemoteRecord &
  Pick<WidgetSyncRecord, 'id' | 'collection' | 'fields' | 'updated_at'>;

interface Sides {
  readonly own: readonly WidgetSyncRecord[];
  readonly theirs: readonly SharedRecord[];
  /** As both last had them, by id. */
  readonly agreed: ReadonlyMap<string, SharedRecord>;
  /** The widget's program. */
  readonly code: string;
}

/** The server's records, together with what was changed here in those that both sides have changed. */
export function joinRecords({ own, theirs, agreed, code }: Sides): RemoteRecord[] {
  const byId = new Map(own.map((record) => [record.id, record]));
  const isWritten = recogniseWords(own, code);
  return theirs.map((record) => {
    const [present, known] = [byId.get(record.id), agreed.get(record.id)];
    if (!present) return record;
    const join = (states: States<Content>) =>
      joinContents(states, (field, text) => isWritten({ ...states.later, id: record.id, field }, text));
    const sides = [toDated(present), toDated(record)] as const;
    const { value, time } = joinDated(known && toDated(known).value, sides, join, 1);
    return { ...record, ...value, updated_at: time };
  });
}

function toDated(record: SharedRecord): Dated<Content> {
  const { collection, fields, sort_key: sortKey, is_deleted: isDeleted, updated_at: time } = record;
  return {
    value: { collection, fields, sort_key: String(sortKey ?? ''), is_deleted: isDeleted ? 1 : 0 },
    time,
  };
}

type FieldTest = (field: string, text: string) => boolean;

/** What one side has changed outlives its deletion by the other. */
function joinContents(states: States<Content>, isWritten: FieldTest): Content {
  const { earlier, later } = states;
  if (earlier.is_deleted !== later.is_deleted) return earlier.is_deleted ? later : earlier;
  const names = Object.keys({ ...earlier.fields, ...later.fields });
  const rules = names.map((name) => [name, joinField((text) => isWritten(name, text))] as const);
  return joinFields(states, { fields: (fields) => joinFields(fields, Object.fromEntries(rules)) });
}

/** Of a line that both have written anew both stay. */
function joinField(isWritten: (text: string) => boolean) {
  return (states: States<NonNullable<unknown>>) => {
    const { base, earlier, later } = states;
    if (typeof earlier === 'string' && typeof later === 'string' && [earlier, later].every(isWritten)) {
      return joinTitles({ base: typeof base === 'string' ? base : undefined, earlier, later });
    }
    return joinValues(states) ?? later;
  };
}
