import type { PageNote } from '../../../common/types/note';

/** Records never change: what has been read from one is known for as long as it lives. */
export function oncePerNote<Value>(read: (note: PageNote) => Value): (note: PageNote) => Value {
  const known = new WeakMap<PageNote, { readonly value: Value }>();
  return (note) => {
    const entry = known.get(note) ?? { value: read(note) };
    known.set(note, entry);
    return entry.value;
  };
}
