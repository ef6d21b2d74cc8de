import type { TodoDAO } from '../../dao/TodoDAO';

/** What is kept about a calendar in a setting. */
interface Records {
  save(): void;
  /** Goes back to what is stored. */
  load(): void;
}

/** The new todos are stored with their mapping or not at all: without it they would come a second time. */
export function storeTogether<Result>(
  { todos, mappings, records }: { todos: TodoDAO; mappings: Records; records: Records },
  take: () => Result,
): Result {
  const takeAll = todos.getDB().transaction(() => {
    const result = take();
    mappings.save();
    records.save();
    return result;
  });
  try {
    return takeAll.immediate();
  } catch (error) {
    // The ids of the todos that were rolled back will go to others.
    mappings.load();
    records.load();
    throw error;
  }
}
