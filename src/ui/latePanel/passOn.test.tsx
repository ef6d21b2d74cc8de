import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { catchWords } from './EarlyWords';
import { passOn } from './passOn';

it('stores the words of a closing window without waiting for the one that was to open', async () => {
  const keep = vi.fn();
  const open = () => new Promise<boolean>(() => {});
  void catchWords((words) => passOn(words, { place: 'note-1', open, keep }));
  await userEvent.keyboard('milk');
  await flushEditorSaves({ reason: 'close' });
  expect(keep).toHaveBeenCalledWith('milk');
});
