import { compare } from './compare';
import { makeNoteFolder } from './noteFolder';
import { startIn } from './timeWindow';

/** Somebody who has written for years should not wait longer for the window. */
compare('The first window with 10,000 notes', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => ({
    program: { name: 'with 10,000 notes', measure: startIn(await makeNoteFolder(10_000)) },
    baseline: { name: 'with one note', measure: startIn(await makeNoteFolder(1)) },
  }),
});
