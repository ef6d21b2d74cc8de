/*
 * Plays through two crashes with RecordingCopies on a temporary folder and a test database: one in
 * the middle of a recording, and one after the recording was stored but before its copy was
 * removed. Each time it writes copies, calls recover and compares the notes with the files on the
 * disk.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { NoteDAO } from '../../dao/NoteDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { RecordingCopies } from './RecordingCopies';

const manager = useTestDatabase();

it('makes a note of what a crash has left, as soon as the database takes one', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-recordings-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const notes = new NoteDAO(manager);
  const copies = new RecordingCopies(folder, notes);
  const write = (position: number, text: string, name = 'rec_1.ogg') =>
    copies.write(name, position, new TextEncoder().encode(text));
  await write(0, 'one');
  await write(3, 'tw'); // It broke off, so it comes again.
  await write(3, 'two');
  await write(0, 'saved', 'rec_2.ogg');
  await copies.remove('rec_2.ogg');

  // When create throws, the copy has already moved to the audio folder. It has to move back, or
  // the next recover would find nothing to make a note of.
  vi.spyOn(notes, 'create').mockImplementationOnce(() => {
    throw new Error('database is locked');
  });
  copies.recover();
  expect(notes.findAll().notes).toEqual([]);
  copies.recover();
  // The copy is gone by now, so another call must not add a second note.
  copies.recover();
  expect(notes.findAll().notes).toMatchObject([{ content: '![录音](audio/rec_1.ogg)\n' }]);
  expect(readdirSync(path.join(folder, 'audio'))).toEqual(['rec_1.ogg']);
  expect(readFileSync(path.join(folder, 'audio', 'rec_1.ogg'), 'utf8')).toBe('onetwo');

  // The crash came between the end of a recording and that of its copy.
  for (const name of ['rec_1.ogg', 'rec_3.ogg']) {
    // rec_1.ogg has its note already and only loses its copy, while rec_3.ogg still gets a note.
    writeFileSync(path.join(folder, 'audio', name), 'onetwo');
    await write(0, 'onetwo', name);
  }
  copies.recover();
  expect(
    notes
      .findAll()
      .notes.map(({ content }) => content)
      .sort(),
  ).toEqual(['![录音](audio/rec_1.ogg)\n', '![录音](audio/rec_3.ogg)\n']);
  expect(readdirSync(path.join(folder, 'unfinished-recordings'))).toEqual([]);
});
