import { NO_BREAK_SPACE, ZERO_WIDTH_SPACE } from './blanks';
import { normalizeLocalLinkTargets } from './normalizeLocalLinkTargets';
import { protectCodeAndMath } from './protectCodeAndMath';

/** The mark of a paragraph inside a list is indented with it. */
const EMPTY_PARAGRAPH = new RegExp(`^[ \\t]*${ZERO_WIDTH_SPACE}$`);

/** Makes a text from an editor ready to be stored. */
export function normalizeEditorMarkdown(text: string | null | undefined): string {
  if (!text || typeof text !== 'string') return text ?? '';
  return protectCodeAndMath(text, (visible) => normalizeLocalLinkTargets(removeMarks(visible)));
}

function removeMarks(text: string): string {
  return text
    .split('\n')
    .filter((line) => !EMPTY_PARAGRAPH.test(line))
    .join('\n')
    .replaceAll(ZERO_WIDTH_SPACE, '')
    .replaceAll(NO_BREAK_SPACE, ' ');
}
