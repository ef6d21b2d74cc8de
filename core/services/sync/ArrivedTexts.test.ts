/*
 * Plays downloads and saves of one note through `ArrivedTexts` on a test device, and checks
 * whether the downloaded text was kept as a version.
 */
import { expect, it } from 'vitest';
import { SyncDAO } from '../../dao/SyncDAO';
import { ArrivedTexts } from './ArrivedTexts';
import { createDevice } from './testDevices';

const board = (...ids: string[]) => JSON.stringify({ elements: ids.map((id) => ({ id })) });

// In the second case the last two downloads differ only by a line break, so the loss of "theirs"
// shows only against the very first text.
it.each([
  ['was typed into the old text', 'markdown', ['one', 'one\ntheirs'], 'one mine', true],
  ['has missed two downloads', 'markdown', ['one', 'one\ntheirs', 'one\ntheirs\n'], 'one mine', true],
  ['goes on with the new text', 'markdown', ['one', 'one\ntheirs'], 'mine\ntheirs, and mine', false],
  ['was drawn on the old scene', 'whiteboard', [board('a'), board('a', 'b')], board('a', 'c'), true],
  ['was drawn on the new scene', 'whiteboard', [board('a'), board('a', 'b')], board('b', 'c'), false],
] as const)('a save that %s', async (_, note_type, [first, ...downloads], saved, isKept) => {
  const device = await createDevice('a');
  const arrivals = new ArrivedTexts(new SyncDAO(device.manager));
  const write = (content: string) => {
    device.write('n', { content, note_type });
    return device.note('n');
  };
  write(first);
  // Arguments are evaluated from left to right: the note is read before `write` replaces it.
  for (const content of downloads) arrivals.noteDownload(device.note('n'), write(content));
  arrivals.noteSave(write(saved));
  // The first save has ended the watch, so even emptying the note must add no version.
  arrivals.noteSave(write(''));
  expect(device.versions('n').map(({ content }) => content)).toEqual(isKept ? [downloads.at(-1)] : []);
});
