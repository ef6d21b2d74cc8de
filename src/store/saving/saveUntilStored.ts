import { errorMessage, isPassing } from '../../../common/errorMessage';
import { notifyError } from '../../ui/notify/notify';
import { registerEditorFlush } from './saveBarrier';
import { sendAgain } from './sendAgain';

type Save = () => unknown;

/** Each answers why it is not stored yet. */
const left = new Map<Save, () => Promise<string | undefined>>();

/** What the others save can leave something here. */
const AFTER_ALL = 3;

// The window stays open for them, as it does for what an editor can't save.
registerEditorFlush(async ({ reason }) => {
  if (reason !== 'close') return;
  for (const send of left.values()) {
    const failure = await send();
    if (failure) throw new Error(failure);
  }
}, AFTER_ALL);

/**
 * For what nobody shows any more, such as the words in a view that has gone. What it throws is told, and it runs again as
 * long as the disk is full or another program has the database. Settles after the first try, and never fails.
 */
export async function saveUntilStored(save: Save): Promise<void> {
  const attempt = async () => {
    if (!left.has(save)) return undefined;
    try {
      await save();
    } catch (error) {
      const failure = errorMessage(error) || '未知原因';
      if (isPassing(failure)) return failure;
      notifyError(`保存失败：${failure}`);
    }
    left.delete(save);
    return undefined;
  };
  // One after the other: it must not be stored twice.
  const send = () => {
    last = last.then(attempt);
    return last;
  };
  left.set(save, send);
  let last = attempt();
  const failure = await last;
  if (!failure) return;
  notifyError(`尚未保存，稍后会再试：${failure}`);
  sendAgain(save, { failure, isWanted: () => left.has(save), send });
}
