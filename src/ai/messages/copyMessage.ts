import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { wordsToTake } from './shownContent';

/** A reply as it reads, a question as it was typed. Answers whether the text is on the clipboard now. */
export async function copyMessage(message: DisplayMessage): Promise<boolean> {
  const text = wordsToTake(message);
  if (text === '') return false;
  try {
    if (message.role === 'assistant') {
      const { copyMarkdown } = await import('../../richtext/menus/copyMarkdown');
      await copyMarkdown('', text);
    } else {
      await navigator.clipboard.writeText(text);
    }
    return true;
  } catch {
    return false;
  }
}
