import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { welcomeWriter } from '../../editor/note/earlyWords';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { resetWindow } from '../testWindow';
import { createAndShowNote } from './openNotes';

it('gives each of two new notes the words that were typed for it, before any editor stands', async () => {
  resetWindow();
  const made: (() => void)[] = [];
  const updates: unknown[] = [];
  let lastId = 0;
  startFakeCore({
    'note:create': () =>
      new Promise((resolve) => {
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
  creations.push(createAndShowNote());
  await user.keyboard('two');
  for (const finish of made) finish();
  await Promise.all(creations);

  const writer = { focus: vi.fn(), write: vi.fn() };
  welcomeWriter(1, writer);
  expect(writer.focus).not.toHaveBeenCalled();
  welcomeWriter(2, writer);
  expect([writer.focus.mock.calls.length, writer.write.mock.calls]).toEqual([1, [['two']]]);
  await flushEditorSaves();
  expect(updates).toEqual([[1, 'one\n\nmore']]);
});
