/*
 * Takes the quick note card through a paste, a refused save and a successful one against a fake
 * core, to prove that an attachment outlives the refusal.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { QuickNoteCard } from './QuickNoteCard';

it('keeps a pasted screenshot beside the words until the note is stored', async () => {
  // Read anew at each note:create, so flipping it later turns the refusal into a success.
  let isFull = true;
  const core = startFakeCore({
    'image:save-from-buffer': () => ({ success: true, data: 'images/1.png' }),
    'image:get-path': (path) => ({ success: true, data: path }),
    'note:create': () =>
      isFull ? { success: false, error: '笔记太多' } : { success: true, data: noteRecord({ id: 1 }) },
  });
  Object.assign(appBridge.system, { getPathForFile: () => '' });
  renderInPage(<QuickNoteCard />);
  const field = screen.getByRole('textbox', { name: '快速记录' });
  const screenshot = Object.assign(new File([], '截图.png', { type: 'image/png' }), {
    arrayBuffer: async () => new ArrayBuffer(1),
  });
  fireEvent.paste(field, { clipboardData: { files: [screenshot], getData: () => '' } });
  await screen.findByText('截图.png');

  const save = () => fireEvent.click(screen.getByRole('button', { name: '保存为笔记' }));
  save();
  await waitFor(() => expect(core.asked('note:create')).toHaveLength(1));
  // The files may go only after a success, so the chip must still be there.
  expect(screen.getByText('截图.png')).toBeTruthy();
  isFull = false;
  // While a save runs the button has another name, so the lookup throws and waitFor tries again
  // until the first save is over.
  await waitFor(save);
  await waitFor(() => expect(screen.queryByText('截图.png')).toBeNull());
  // No words were typed, so the content is the image link alone, with the path the fake core
  // answered.
  expect(core.asked('note:create').at(-1)).toMatchObject([{ content: '![截图.png](images/1.png)' }]);
});
