import { isDocument, mediaKind } from '../../../common/markdown/storedFiles';

/** Whether a Markdown text shows a picture: `![label](target)`. Linear, whatever is left open in it. */
export function hasPicture(markdown: string): boolean {
  let start = markdown.indexOf('![');
  while (start !== -1) {
    const labelEnd = markdown.indexOf(']', start + 2);
    if (labelEnd === -1) return false;
    if (markdown[labelEnd + 1] === '(') {
      const targetEnd = markdown.indexOf(')', labelEnd + 2);
      if (targetEnd === -1) return false;
      const target = markdown.slice(labelEnd + 2, targetEnd);
      if (target && !isDocument(target) && mediaKind(target) !== 'audio') return true;
    }
    // Whatever else opens before this end has the same end.
    start = markdown.indexOf('![', labelEnd);
  }
  return false;
}
