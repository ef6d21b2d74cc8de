import type { HtmlElement, Rule } from '../../htmlToMarkdown/dom';
import { fillGrid } from '../../htmlToMarkdown/tableRules';
import { markdownTable } from '../textUtils';

/** Word processors mark no header cells, so the first row of every table is taken for its header. */
export function createTableRules(): readonly Rule[] {
  // Cells are converted before their table, which then collects their texts.
  const texts = new WeakMap<HtmlElement, string>();
  const readText = (cell: HtmlElement) => texts.get(cell) ?? '';
  return [
    {
      tags: ['th', 'td', 'caption'],
      write: (content, cell) => {
        const lines = content.split('\n').map((line) => line.trim());
        texts.set(cell, lines.filter(Boolean).join('\n'));
        return '';
      },
    },
    {
      tags: ['table'],
      write: (_content, table) => {
        const sections = childrenNamed(table, 'THEAD', 'TBODY', 'TFOOT');
        const rows = sections.flatMap((section) => childrenNamed(section, 'TR'));
        const blocks = [
          ...childrenNamed(table, 'CAPTION').map(readText),
          markdownTable(fillGrid(rows, readText)),
        ];
        return `\n\n${blocks.join('\n\n')}\n\n`;
      },
    },
  ];
}

function childrenNamed(parent: HtmlElement, ...names: string[]): HtmlElement[] {
  return Array.from(parent.children).filter((child) => names.includes(child.nodeName));
}
