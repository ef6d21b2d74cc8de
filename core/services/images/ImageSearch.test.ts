/*
 * Lets an ImageSearch run to its end, then adds texts that name further pictures, and expects
 * finish to catch up on them.
 */
import { expect, it } from 'vitest';
import { NoteDAO } from '../../dao/NoteDAO';
import { SyncDAO } from '../../dao/SyncDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { ImageSearch } from './ImageSearch';

const manager = useTestDatabase();

it('spares a picture that a text names only while the search is running', async () => {
  const [notes, todos, syncDAO] = [new NoteDAO(manager), new TodoDAO(manager), new SyncDAO(manager)];
  syncDAO.ensureNoteRevisions();
  const show = (name: string) => `![](images/${name}.png)`;
  const [first, second] = [show('found'), ''].map((content) => notes.create({ content }));
  const names = ['found', 'new', 'edited', 'todo', 'version', 'orphan'].map((name) => `${name}.png`);
  const search = new ImageSearch(syncDAO, 'without-unsent-words', names);
  await search.run();

  notes.create({ content: show('new') });
  notes.update(second?.id ?? 0, { content: show('edited') });
  todos.create({ content: '', description: show('todo') });
  syncDAO.keepNoteVersion(first?.id ?? 0, { ...notes.create({ content: '' }), content: show('version') });
  expect(search.finish()).toEqual(['orphan.png']);
});
