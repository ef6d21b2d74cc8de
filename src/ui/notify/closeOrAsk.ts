import { useEffect, useEffectEvent, useRef } from 'react';
import { goesOnEditing } from '../../../common/goesOnEditing';
import { findBridge } from '../../api/bridge';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { pause } from '../../utils/time/pause';
import { confirmAction } from './notify';

interface Closing {
  /** Something was typed that goes with the dialog. */
  readonly hasTyped: boolean;
  readonly close: () => void;
}

/** What can be saved is saved before, however the user answers. */
const AFTER_ALL_SAVES = 5;
/** The core waits a little longer for the page, and would then report that it couldn't save. */
const LONGEST_QUESTION_MS = 25_000;

/** Of the open dialogs, the last one on top. */
const closings = new Set<() => Promise<boolean>>();

/**
 * For Escape and a click beside a dialog. Both always lead out of it, but take along nothing typed without a question. Answers
 * whether it is closed.
 */
export async function closeOrAsk({ hasTyped, close }: Closing): Promise<boolean> {
  if (hasTyped && !(await confirmAction(QUESTION))) return false;
  close();
  return true;
}

/** Answers the same for an open dialog, and asks as well when its view or its window is about to go. */
export function useCloseOrAsk(closing: Closing, isOpen = true): () => Promise<boolean> {
  const leaving = useRef<Promise<boolean>>(undefined);
  // Who hasn't answered yet isn't asked twice.
  const dismiss = () => {
    leaving.current ??= closeOrAsk(closing).finally(() => {
      leaving.current = undefined;
    });
    return leaving.current;
  };
  const leave = useEffectEvent(dismiss);
  // Whoever quits the program can be in another window.
  const showQuestion = useEffectEvent(() => {
    if (closing.hasTyped) void findBridge()?.window?.show();
  });
  useEffect(() => {
    if (!isOpen) return;
    const close = () => leave();
    closings.add(close);
    const letClose = registerEditorFlush(async ({ reason }) => {
      if (reason !== 'close') return;
      showQuestion();
      const isClosed = await Promise.race([close(), pause(LONGEST_QUESTION_MS).then(() => false)]);
      if (!isClosed) throw goesOnEditing();
    }, AFTER_ALL_SAVES);
    return () => {
      closings.delete(close);
      letClose();
    };
  }, [isOpen]);
  return dismiss;
}

/** For what takes the place of the view, and of the dialogs in it. It doesn't come when the user wants to go on there. */
export function afterDialogs(open: () => unknown): unknown {
  return closings.size === 0 ? open() : closeAll().then((areClosed) => areClosed && open());
}

async function closeAll(): Promise<boolean> {
  for (const close of [...closings].reverse()) {
    if (!(await close())) return false;
  }
  return true;
}

const QUESTION = {
  title: '放弃修改？',
  message: '这里输入的内容还没有保存。',
  confirmText: '放弃',
  cancelText: '继续编辑',
  danger: true,
};
