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
        const lines = content.split('\n').map((line) => line.trim().replace(/^#+ /, ''));
        texts.set(cell, lines.filter(Boolean).join('\n'));
        return `\n\n${content}\n\n`;
      },
    },
    {
      tags: ['table'],
      write: (content, table) => {
        // Only a cell of a spreadsheet is left alone.
        if (table.querySelectorAll('th, td').length < 2) return `\n\n${content}\n\n`;
        const captions = Array.from(table.querySelectorAll('caption'), readText);
        const rows = markdownTable(fillGrid(Array.from(table.querySelectorAll('tr')), readText));
        return `\n\n${[...captions, rows].join('\n\n')}\n\n`;
      },
    },
  ];
}
