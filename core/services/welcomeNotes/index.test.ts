/*
 * Checks against a test database that the two welcome notes are created on a first start and not
 * again, whatever became of earlier notes.
 */
import { expect, it, vi } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { useTestDatabase } from '../../dao/testDatabase';
import { NoteService } from '../notes/NoteService';
import { createWelcomeNotes, TIPS_TITLE, WELCOME_TITLE } from './index';

const manager = useTestDatabase();

/**
 * A failed read gives an empty list.
 */
async function listNotes(service: NoteService): Promise<readonly NoteRecord[]> {
  const answer = await service.getNotes();
  return (answer.success && answer.data?.notes) || [];
}

it('greets a first start once, with two notes that lead to each other', async () => {
  const service = new NoteService(manager);
  expect(await createWelcomeNotes(service)).toBe(true);
  expect(await createWelcomeNotes(service)).toBe(false);

  const notes = await listNotes(service);
  // The welcome note comes first although it is created second, for the tips are dated one second
  // earlier.
  expect(notes.map(({ title, tags }) => [title, tags])).toEqual([
    [WELCOME_TITLE, '欢迎,Zezar'],
    [TIPS_TITLE, 'Zezar,技巧'],
  ]);
  // Collects the titles between double square brackets. Sets are compared because a text may link
  // to the same note more than once.
  const links = notes.map(({ content }) => new Set(content.match(/(?<=\[\[)[^\]]+(?=\]\])/g)));
  expect(links).toEqual([new Set([TIPS_TITLE]), new Set([WELCOME_TITLE])]);
});

it('leaves a database alone that ever had a note', async () => {
  const service = new NoteService(manager);
  await service.createNote({ title: '我的第一篇' });
  const [note] = await listNotes(service);
  expect(await createWelcomeNotes(service)).toBe(false);

  // Neither the trash nor final deletion may make the database count as new again.
  await service.deleteNote(Number(note?.id));
  expect(await createWelcomeNotes(service)).toBe(false);
  await service.permanentDeleteNote(Number(note?.id));
  expect(await createWelcomeNotes(service)).toBe(false);
  expect(await listNotes(service)).toEqual([]);
});

// An unreadable database must not pass for an empty one.
it('creates nothing when the notes cannot be read', async () => {
  const createNote = vi.fn();
  const hadNotes = async () => ({ success: false, error: 'database is locked' }) as const;
  expect(await createWelcomeNotes({ hadNotes, createNote })).toBe(false);
  expect(createNote).not.toHaveBeenCalled();
});
