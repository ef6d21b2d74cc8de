/*
 * Renders the dialog for a conflict with gaps, namely no file name, no remote version and a remote
 * time of 0, and checks what is shown in their place. It then checks that Escape reaches
 * `onCancel` and leaves `onResolve` alone.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { NoteItem, SyncConflict } from '../../../common/types/sync/sync';
import { renderInPage } from '../../theme/renderInPage';
import { ConflictResolutionDialog } from './ConflictResolutionDialog';

/**
 * `localTime` is built from local date parts, so the expected text is the same in every time zone.
 */
const conflict: SyncConflict = {
  conflictId: 'conflict_1',
  fileId: 'abc',
  fileName: '',
  fileType: 'whiteboard',
  localVersion: { title: '甲', content: '第一段\n第二段' } as NoteItem, // as far as this is about it
  remoteVersion: null,
  localTime: new Date(2026, 0, 2, 15, 4, 5).getTime(),
  remoteTime: 0,
};

it('shows what there is of both sides, and takes Escape for a cancel', async () => {
  const answers = { onResolve: vi.fn(), onCancel: vi.fn() };
  renderInPage(<ConflictResolutionDialog open conflict={conflict} {...answers} />);
  expect(screen.getByRole('alert').textContent).toBe('画布 "abc"在本地和云端都有修改。请选择要保留的版本。');
  expect(screen.getByRole('region', { name: '本地版本' }).textContent).toBe('第一段\n第二段');
  screen.getByText('最后修改：2026/01/02 15:04:05');

  await userEvent.click(screen.getByRole('tab', { name: '远程版本' }));
  // The null version gives the first words, the time of 0 the last.
  expect(screen.getByRole('tabpanel').textContent).toBe('无内容最后修改：未知');
  await userEvent.keyboard('{Escape}');
  expect(answers.onCancel).toHaveBeenCalledOnce();
  expect(answers.onResolve).not.toHaveBeenCalled();
});
