import type { PageNote } from '../../../common/types/notes/note';

/** Reads each note once. The store replaces a note that changes, and keeps the others as they are. */
export function oncePerNote<Value>(read: (note: PageNote) => Value): (note: PageNote) => Value {
  const values = new WeakMap<PageNote, Value>();
  return (note) => {
    const known = values.get(note);
    if (known !== undefined) return known;
    const value = read(note);
    values.set(note, value);
    return value;
  };
}

/** Works only when somebody first asks. */
export function onFirstUse<Value extends object>(compute: () => Value): () => Value {
  let value: Value | undefined;
  return () => {
    value ??= compute();
    return value;
  };
}
