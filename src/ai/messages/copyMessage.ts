import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { wordsToTake } from './shownContent';

/** Answers whether the text is on the clipboard now. */
export async function copyMessage(message: DisplayMessage): Promise<boolean> {
  const text = wordsToTake(message);
  if (text === '') return false;
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}
