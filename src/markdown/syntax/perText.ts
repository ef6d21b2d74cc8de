import type { StateInline } from 'markdown-it';

/** What a rule has found out about a text serves at each of its signs. */
export function perText<Reader>(make: (text: string) => Reader): (state: StateInline) => Reader {
  const readers = new WeakMap<StateInline, Reader>();
  return (state) => {
    const reader = readers.get(state) ?? make(state.src);
    readers.set(state, reader);
    return reader;
  };
}
