import { expect, it, vi } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { useTestDatabase } from '../../dao/testDatabase';
import { NoteService } from '../notes/NoteService';
import { createWelcomeNotes, TIPS_TITLE, WELCOME_TITLE } from './index';

const manager = useTestDatabase();

async function listNotes(service: NoteService): Promise<readonly NoteRecord[]> {
  const answer = await service.getNotes();
  return (answer.success && answer.data?.notes) || [];
}

it('greets a first start once, with two notes that lead to each other', async () => {
  const service = new NoteService(manager);
  expect(await createWelcomeNotes(service)).toBe(true);
  expect(await createWelcomeNotes(service)).toBe(false);

  const notes = await listNotes(service);
  expect(notes.map(({ title, tags }) => [title, tags])).toEqual([
    [WELCOME_TITLE, '欢迎,Zezar'],
    [TIPS_TITLE, 'Zezar,技巧'],
  ]);
  const links = notes.map(({ content }) => new Set(content.match(/(?<=\[\[)[^\]]+(?=\]\])/g)));
  expect(links).toEqual([new Set([TIPS_TITLE]), new Set([WELCOME_TITLE])]);
});

it('leaves a database with notes alone, and fills one whose notes are all in the trash', async () => {
  const service = new NoteService(manager);
  const answer = await service.createNote({ title: '我的第一篇' });
  expect(await createWelcomeNotes(service)).toBe(false);

  if (answer.success && answer.data) await service.deleteNote(answer.data.id);
  expect(await createWelcomeNotes(service)).toBe(true);
  expect(await listNotes(service)).toHaveLength(2);
});

it('creates nothing when the notes cannot be read', async () => {
  const createNote = vi.fn();
  const getNotes = async () => ({ success: false, error: 'database is locked' }) as const;
  expect(await createWelcomeNotes({ getNotes, createNote })).toBe(false);
  expect(createNote).not.toHaveBeenCalled();
});
