import { showTables } from '../../../common/markdown/tableBlocksToHtml';
import { normalizeLocalLinkTargets } from './normalizeLocalLinkTargets';
import { preserveBlankLines } from './preserveBlankLines';
import { preserveSpaces } from './preserveSpaces';
import { protectCodeAndMath } from './protectCodeAndMath';

/** Makes a stored text ready to be rendered or edited. `normalizeEditorMarkdown` is the way back. */
export function prepareMarkdownForEditor(text: string | null | undefined): string {
  if (!text || typeof text !== 'string') return text ?? '';
  return protectCodeAndMath(text, (visible, findBlock) => {
    const withTables = showTables(normalizeLocalLinkTargets(visible), findBlock);
    return preserveSpaces(preserveBlankLines(withTables, findBlock), findBlock);
  });
}
