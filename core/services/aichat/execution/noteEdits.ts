import { createHash } from 'node:crypto';
import { PREVIEW_CONTEXT, PREVIEW_MAX } from '../../../../common/chat/applyNoteEdits';
import { cutText } from '../../../../common/cutText';
import type { TextChange } from '../../../../common/types/ai/conversation';

/** One change that spans all lines between the common beginning and the common end. */
export function previewRewrite(
  before: string,
  after: string,
): { readonly changedLines: number; readonly changes: readonly TextChange[] } {
  const [old, fresh] = [before.split('\n'), after.split('\n')];
  const shorter = Math.min(old.length, fresh.length);
  let head = 0;
  while (head < shorter && old[head] === fresh[head]) head++;
  let tail = 0;
  while (head + tail < shorter && old.at(-1 - tail) === fresh.at(-1 - tail)) tail++;

  const removed = old.slice(head, old.length - tail);
  const added = fresh.slice(head, fresh.length - tail);
  const change = {
    before: cutText(removed.join('\n'), PREVIEW_MAX),
    after: cutText(added.join('\n'), PREVIEW_MAX),
    contextBefore: cutText(old[head - 1] ?? '', PREVIEW_CONTEXT),
    contextAfter: cutText(old[old.length - tail] ?? '', PREVIEW_CONTEXT),
  };
  return { changedLines: removed.length + added.length, changes: [change] };
}

/** Tells whether a note has changed between a proposal and its confirmation. */
export function contentHash(text: string | null | undefined): string {
  return createHash('sha1')
    .update(text ?? '', 'utf8')
    .digest('hex');
}
