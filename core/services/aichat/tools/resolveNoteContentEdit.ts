import { applyNoteEdits } from '../../../../common/chat/applyNoteEdits';
import { keepTaskLinks } from '../../../../common/chat/keepTaskLinks';
import { errorMessage } from '../../../../common/errorMessage';
import type { TextChange, ToolArguments } from '../../../../common/types/ai/conversation';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { contentHash } from '../execution/noteEdits';
import { withoutBlanks } from './withoutBlanks';

type ContentEdit =
  | { readonly error: string }
  /** Without `content` the body stays as it is; without `changes` it is rewritten whole. */
  | {
      readonly content?: string;
      readonly changes?: readonly TextChange[];
      readonly unlinked?: readonly string[];
    };

/**
 * The body that a call of `edit_note` would write now. A card may wait while the user goes on typing: single edits
 * apply to the text of this moment, and a whole rewrite is refused once the text is no longer that of `_base_hash`.
 */
export function resolveNoteContentEdit(
  existing: Pick<NoteRecord, 'content' | 'note_type'>,
  args: ToolArguments,
): ContentEdit {
  const { edits, append, content, _base_hash } = withoutBlanks(args);
  if (append !== undefined && typeof append !== 'string') return { error: 'append 必须是文本' };
  // Edits that are no list must be refused, not passed over as if there were nothing to do.
  const hasEdits = Array.isArray(edits) ? edits.length > 0 : Boolean(edits);
  if (hasEdits || (typeof append === 'string' && append.trim() !== '')) {
    if (content !== undefined) return { error: 'content（整篇改写）不能和 edits / append 同时使用' };
    if (existing.note_type === 'whiteboard') return { error: '画布笔记不能按文字片段修改' };
    try {
      const { content: edited, changes } = applyNoteEdits(existing.content, { edits, append });
      return { ...keepTaskLinks(existing.content, edited), changes };
    } catch (error) {
      return { error: errorMessage(error) };
    }
  }

  if (content === undefined) return {};
  if (typeof content !== 'string') return { error: 'content 必须是文本' };
  if (_base_hash && _base_hash !== contentHash(existing.content)) {
    return { error: '笔记在确认前已被修改，整篇改写会覆盖这些修改，已取消。请让 AI 基于最新内容重新修改' };
  }
  return keepTaskLinks(existing.content, content);
}
