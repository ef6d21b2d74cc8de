/*
 * Runs note writes inside countAfter and reads the usage of one tag during the work, after its
 * failure and after a later write.
 */
import { expect, it } from 'vitest';
import { NoteDAO } from './NoteDAO';
import { PostponedTags } from './PostponedTags';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();

it('counts when the work has ended, also in a failure, and at once again afterwards', async () => {
  const tags = new PostponedTags(manager);
  const notes = new NoteDAO(manager, undefined, tags);
  const count = () => tags.findAll().find(({ name }) => name === 'garden')?.usage_count;
  const add = () => notes.create({ title: 'a', content: '', tags: 'garden' });

  const work = tags.countAfter(async () => {
    add();
    add();
    throw new Error(`offline at ${count()}`);
  });
  // No count has run yet, so the tag has no row although two notes carry it.
  await expect(work).rejects.toThrow('offline at undefined');
  expect(count()).toBe(2);
  add();
  expect(count()).toBe(3);
});
