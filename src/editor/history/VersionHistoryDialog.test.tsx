/*
 * Runs the dialog against a fake core whose version requests stay open until the test answers
 * them. That lets the first test choose the order of the answers and see that a late one doesn't
 * replace the chosen version. The second covers an empty list with snapshots turned off.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import VersionHistoryDialog from './VersionHistoryDialog';

const CHANGED = '笔记已更新，请重新打开历史版本后再恢复';

afterEach(() => vi.unstubAllGlobals());

function open(ids: readonly number[]) {
  // Holds, by version id, the function that settles the pending request.
  const answers = new Map<number, () => void>();
  const versions = ids.map((id) => ({ id, created_at: id, title: `v${id}`, length: null }));
  const policy = { enabled: false, intervalSeconds: 60, limit: 20 };
  const core = startFakeCore({
    'note:versions': () => ({ success: true, data: { versions, revision: 'r', policy } }),
    'note:version': (_note, id) =>
      new Promise((resolve) => {
        const data = { ...noteRecord({ id, title: `v${id}` }), created_at: id };
        answers.set(id, () => resolve({ success: true, data }));
      }),
    'note:restore-version': () => ({ success: false, error: CHANGED }),
  });
  const host = { onClose: vi.fn(), onRestored: vi.fn() };
  renderInPage(<VersionHistoryDialog noteId={5} {...host} />);
  return {
    ...host,
    core,
    user: userEvent.setup(),
    // Answers inside act so that the resulting render is done before the next check. An id that
    // was never asked for does nothing.
    answer: (id: number) => act(async () => answers.get(id)?.()),
  };
}

// Version 1 is clicked and answered first, and the answer for 2 comes afterwards. The heading must
// still read v1, and the restore must carry note 5, version 1 and the revision 'r' from the list.
it('shows and restores the version that was chosen last, and stays open when that is refused', async () => {
  const { core, user, answer, onClose, onRestored } = open([2, 1]);
  // The length is null in the fake list, hence the 0 in the text.
  await user.click(await screen.findByText('0 字符 · v1'));
  await answer(1);
  await answer(2);
  expect(screen.getByRole('heading', { level: 3 }).textContent).toBe('v1');
  await user.click(screen.getByRole('button', { name: '恢复此版本' }));
  expect(core.asked('note:restore-version')).toEqual([[5, 1, 'r']]);
  expect(screen.getByRole('alert').textContent).toBe(CHANGED);
  expect(onRestored).not.toHaveBeenCalled();
  expect(onClose).not.toHaveBeenCalled();
});

it('says that history is off', async () => {
  open([]);
  await screen.findByText('自动快照已关闭，可在设置 → 编辑器中开启。');
  expect(screen.getByText('本机历史 · 最多 20 份 · 自动快照已关闭')).toBeDefined();
});
