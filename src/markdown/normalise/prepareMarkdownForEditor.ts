import type { FindBlock } from '../../../common/markdown/HiddenPieces';
import { normalizeLocalLinkTargets } from './normalizeLocalLinkTargets';
import { preserveBlankLines } from './preserveBlankLines';
import { preserveSpaces } from './preserveSpaces';
import { protectCodeAndMath } from './protectCodeAndMath';
import { tableBlocksToHtml } from './tableBlocksToHtml';

/** Makes a stored text ready to be rendered or edited. `normalizeEditorMarkdown` is the way back. */
export function prepareMarkdownForEditor(text: string | null | undefined): string {
  if (!text || typeof text !== 'string') return text ?? '';
  return protectCodeAndMath(text, (visible, findBlock) => {
    const withTables = showTables(normalizeLocalLinkTargets(visible), findBlock);
    return preserveSpaces(preserveBlankLines(withTables, findBlock), findBlock);
  });
}

function showTables(text: string, findBlock: FindBlock): string {
  return text
    .split('\n')
    .map((line, at, lines) => {
      const block = findBlock(line);
      if (!block?.isTable) return line;
      // Text right below would be taken for a part of the table's HTML.
      return tableBlocksToHtml(block.text) + (lines[at + 1] ? '\n' : '');
    })
    .join('\n');
}
