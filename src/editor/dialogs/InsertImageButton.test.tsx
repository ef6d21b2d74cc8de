/*
 * Walks through the button and its dialog with a fake core: first a failed pick, then a successful
 * one in the same open dialog.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { InsertImageButton } from './InsertImageButton';

it('inserts the image that the user picks, and says why when there is none', async () => {
  const user = userEvent.setup();
  const insert = vi.fn();
  render(<InsertImageButton onImageInsert={insert} />);
  await user.click(screen.getByRole('button', { name: '插入图片' }));

  // The answer is changed between the clicks without rendering anew, so the second pick also shows
  // that a failure leaves the choices usable.
  startFakeCore({ 'image:select-file': () => ({ success: false, error: '用户取消选择' }) });
  await user.click(screen.getByText('从文件选择'));
  // The core's own message wins over the general one of the choice.
  expect((await screen.findByRole('alert')).textContent).toBe('用户取消选择');
  expect(insert).not.toHaveBeenCalled();

  const image = { imagePath: 'images/1.png', fileName: '猫.png' };
  startFakeCore({ 'image:select-file': () => ({ success: true, data: image }) });
  await user.click(screen.getByText('从文件选择'));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(insert).toHaveBeenCalledWith('![猫.png](images/1.png)', '', '');
});
