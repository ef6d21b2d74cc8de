/*
 * Plays through the time between asking for a note and having an editor for it. The fake core
 * holds its answers back or refuses them, while the tests type, move the focus or close the
 * window. Words typed in that gap must end in one of two places: in the editor that reports
 * through welcomeWriter, or in the core through note:update. flushEditorSaves takes the part of a
 * window that closes or a sync that begins.
 */
import userEvent from '@testing-library/user-event';
import { expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { welcomeWriter } from '../../editor/note/earlyNoteWords';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { useStore } from '../../store/useStore';
import { collectToasts, resetWindow } from '../testWindow';
import { createAndShowNote, createAndShowWhiteboard } from './openNotes';

it('gives each of two new notes the words that were typed for it, before any editor stands', async () => {
  resetWindow();
  // Holds the answers back: no note is made until the test calls the function kept here.
  const made: (() => void)[] = [];
  const updates: unknown[] = [];
  let lastId = 0;
  startFakeCore({
    'note:create': () =>
      new Promise((resolve) => {
        // The id is given when the core is asked, not when it answers, so the first note is 1 and
        // the second 2 in whatever order they finish.
        const data = noteRecord({ id: ++lastId, title: '', content: '' });
        made.push(() => resolve({ success: true, data }));
      }),
    'note:update': (id, { content }) => {
      updates.push([id, content]);
      return { success: true, data: noteRecord({ id, content }) };
    },
  });
  const user = userEvent.setup();

  const creations = [createAndShowNote()];
  await user.keyboard('one{Enter}more');
  // The first note is still on its way here, so the words must be kept apart by note and not by
  // what is selected.
  creations.push(createAndShowNote());
  await user.keyboard('two');
  for (const finish of made) finish();
  await vi.waitFor(() => expect(useStore.getState().selectedNoteId).toBe(2));

  const writer = { field: document.body, focus: vi.fn(), write: vi.fn() };
  welcomeWriter(1, writer);
  // Note 1 is no longer the one the user types for. Its editor must not pull the keyboard away
  // from note 2.
  expect(writer.focus).not.toHaveBeenCalled();
  welcomeWriter(2, writer);
  await Promise.all(creations);
  expect([writer.focus.mock.calls.length, writer.write.mock.calls]).toEqual([1, [['two']]]);
  await flushEditorSaves();
  // Enter between two words becomes a paragraph, hence the two line breaks. "two" is missing here
  // because the editor of note 2 has taken it.
  expect(updates).toEqual([[1, 'one\n\nmore']]);

  const last = createAndShowNote();
  await user.keyboard('last');
  // The closing starts while the core still owes the third note. It has to wait for the id, or
  // "last" would have nowhere to go.
  const closing = flushEditorSaves({ reason: 'close' });
  made.at(-1)?.();
  await Promise.all([last, closing]);
  expect(updates.at(-1)).toEqual([3, 'last']);
});

it('lets the words for a note that a full disk refuses wait for it, and the window with them', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(console, 'error').mockReturnValue();
  resetWindow();
  const toasts = collectToasts();
  let isFull = true;
  startFakeCore({
    'note:create': () =>
      isFull
        ? { success: false, error: '磁盘已满' }
        : { success: true, data: noteRecord({ id: 1, title: '', content: '' }) },
  });
  const former = document.createElement('textarea');
  former.value = 'selected';
  document.body.append(former);
  former.focus();
  former.select();
  // Types as a browser would, into whatever has the focus: a selection is replaced and the caret
  // goes behind the new words, so "one" and " two" join up. Had the focus stayed in the former
  // field, its selected text would be gone.
  const type = (words: string) => {
    const field = document.activeElement;
    if (field instanceof HTMLTextAreaElement)
      field.setRangeText(words, field.selectionStart, field.selectionEnd, 'end');
  };

  const creation = createAndShowNote();
  type('one');
  // Long enough for another try, which the full disk refuses again. The words typed after it must
  // still join the first ones.
  await vi.advanceTimersByTimeAsync(6000);
  type(' two');
  // Closing would lose the words, so it fails with the core's own message. A sync in the same
  // state goes through.
  await expect(flushEditorSaves({ reason: 'close' })).rejects.toThrow('磁盘已满');
  await flushEditorSaves({ reason: 'sync' });
  isFull = false;
  await vi.advanceTimersByTimeAsync(6000);

  const write = vi.fn();
  welcomeWriter(1, { field: document.body, focus: vi.fn(), write });
  await vi.advanceTimersByTimeAsync(0);
  await creation;
  expect(write.mock.calls).toEqual([['one two']]);
  expect(former.value).toBe('selected');
  expect(toasts).toHaveLength(2); // at first, and for the window that stayed
  // With the words handed over, nothing holds the window any more. A rejection here would fail the
  // test.
  await flushEditorSaves({ reason: 'close' });
});

it('shows no late note to who writes elsewhere by then, and keeps its words', async () => {
  resetWindow();
  // Does nothing until the core is asked, and then becomes the answer to that request.
  let finish = () => {};
  const core = startFakeCore({
    'note:create': () =>
      new Promise((resolve) => {
        const data = noteRecord({ id: 1, title: '', content: '' });
        finish = () => resolve({ success: true, data });
      }),
    'note:update': (id, { content }) => ({ success: true, data: noteRecord({ id, content }) }),
  });
  const other = document.createElement('textarea');
  document.body.append(other);
  onTestFinished(() => other.remove());
  const user = userEvent.setup();

  const creation = createAndShowNote();
  await user.keyboard('milk');
  // This clicks into the other field first, so the focus has left the new note before the core
  // answers.
  await user.type(other, 'half a ');
  finish();
  await creation;
  await user.keyboard('word');
  // "word" is typed after the note has come. It lands behind "half a " only if the focus was left
  // alone.
  expect(other.value).toBe('half a word');
  expect(useStore.getState().selectedNoteId).toBeNull();
  expect(core.asked('note:update')).toMatchObject([[1, { content: 'milk' }]]);
});

// Both rows type "pl" before the answer and "an" after it. The former text is selected as a whole,
// so a single letter that reached it would replace it.
it.each([
  ['shows a new board also to who types before it stands', true],
  ['tells that a new board has failed', false],
])('%s, and leaves the former text alone', async (_name, success) => {
  const toasts = collectToasts();
  resetWindow();
  const data = noteRecord({ id: 1, title: '', content: '', note_type: 'whiteboard' });
  let finish = () => {};
  startFakeCore({
    'note:create': () =>
      new Promise((resolve) => {
        finish = () => resolve(success ? { success, data } : { success, error: '磁盘已满' });
      }),
  });
  const former = document.createElement('textarea');
  former.value = 'selected';
  document.body.append(former);
  onTestFinished(() => former.remove());
  former.focus();
  former.select();

  const creation = createAndShowWhiteboard();
  await userEvent.keyboard('pl');
  finish();
  await creation;
  await userEvent.keyboard('an');
  expect(former.value).toBe('selected');
  expect(useStore.getState().selectedNoteId).toBe(success ? 1 : null);
  expect(toasts).toHaveLength(success ? 0 : 1);
});

it('keeps a word that an input method has begun when the window closes', async () => {
  resetWindow();
  const core = startFakeCore({
    'note:create': () => ({ success: true, data: noteRecord({ id: 1, title: '', content: '' }) }),
    'note:update': (id, { content }) => ({ success: true, data: noteRecord({ id, content }) }),
  });
  const creation = createAndShowNote();
  // The field that catches the words has the focus as soon as createAndShowNote returns, before
  // the core has answered.
  const field = document.activeElement as HTMLTextAreaElement;
  field.dispatchEvent(new CompositionEvent('compositionupdate'));
  field.value = 'ni';
  // Browsers end the word with the focus.
  field.addEventListener('blur', () => field.dispatchEvent(new CompositionEvent('compositionend')));
  // Nothing but the blur ends the word here, so the closing has to take the focus away before it
  // reads "ni".
  await flushEditorSaves({ reason: 'close' });
  await creation;
  expect(core.asked('note:update')).toMatchObject([[1, { content: 'ni' }]]);
});
