/*
 * Types early words for another window that never comes, and checks that `passOn` gives them to
 * `keep` instead. The window closes in the first test; in the second, `open` answers false.
 */
import userEvent from '@testing-library/user-event';
import { expect, it, onTestFinished, vi } from 'vitest';
import { PAGE_KEY_EVENT } from '../../../common/pageKeys';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { catchWords, takeHomeless } from './EarlyWords';
import { passOn } from './passOn';

it('stores the words of a closing window without waiting for the one that was to open', async () => {
  const keep = vi.fn();
  // Never settles, so only the closing can bring `passOn` further.
  const open = () => new Promise<boolean>(() => {});
  void catchWords((words) => passOn(words, { place: 'note-1', open, keep }));
  await userEvent.keyboard('milk');
  await flushEditorSaves({ reason: 'close' });
  expect(keep).toHaveBeenCalledWith('milk');
});

it('takes the next key along, and presses it where the words arrive', async () => {
  const press = vi.fn();
  // Takes the rest while the event is heard: `pressKeys` has to keep "two" for the next place
  // before it dispatches the key.
  const hear = ({ detail }: CustomEventInit) => press(detail, takeHomeless());
  addEventListener(PAGE_KEY_EVENT, hear);
  onTestFinished(() => removeEventListener(PAGE_KEY_EVENT, hear));
  const keep = vi.fn();
  let fail = (_isComing: boolean) => {};
  const open = () => new Promise<boolean>((resolve) => (fail = resolve));
  const areStored = catchWords((words) => passOn(words, { place: 'note-2', open, keep }));
  await userEvent.keyboard('one');
  // The field of early words has the focus, so the key is stopped there and becomes a sign between
  // "one" and "two".
  dispatchEvent(new CustomEvent(PAGE_KEY_EVENT, { detail: 'quick-input' }));
  await userEvent.keyboard('two');
  expect(press).not.toHaveBeenCalled();
  fail(false);
  await areStored;
  expect(keep).toHaveBeenCalledWith('one');
  expect(press).toHaveBeenCalledWith('quick-input', 'two');
});
