import { messageText } from '../../../common/chat/messageModel';
import type { DisplayMessage } from '../../../common/types/ai/conversation';

/** Answers whether the text is on the clipboard now. */
export async function copyMessage({ content }: DisplayMessage): Promise<boolean> {
  const text = messageText(content);
  if (text === '') return false;
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}
