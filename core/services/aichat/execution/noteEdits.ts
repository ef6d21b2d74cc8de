import { createHash } from 'node:crypto';
import { PREVIEW_CONTEXT, PREVIEW_MAX } from '../../../../common/chat/applyNoteEdits';
import { compareLines } from '../../../../common/chat/compareLines';
import { cutText } from '../../../../common/cutText';
import type { TextChange } from '../../../../common/types/ai/conversation';

/** Each run of lines that differ, cut to what a card shows at first. */
export function previewRewrite(
  before: string,
  after: string,
): { readonly changedLines: number; readonly changes: readonly TextChange[] } {
  const { changedLines, changes } = compareLines(before, after);
  return {
    changedLines,
    changes: changes.map((change) => ({
      before: cutText(change.before, PREVIEW_MAX),
      after: cutText(change.after, PREVIEW_MAX),
      contextBefore: cutText(change.contextBefore, PREVIEW_CONTEXT),
      contextAfter: cutText(change.contextAfter, PREVIEW_CONTEXT),
    })),
  };
}

/** Tells whether a note has changed between a proposal and its confirmation. */
export function contentHash(text: string | null | undefined): string {
  return createHash('sha1')
    .update(text ?? '', 'utf8')
    .digest('hex');
}
