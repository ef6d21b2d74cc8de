import type { HtmlElement, Rule } from '../../htmlToMarkdown/dom';
import { fillGrid, isLayout } from '../../htmlToMarkdown/tableRules';
import { markdownTable } from '../textUtils';

/** Forms of word processors have headings in cells of their own. With text below, a heading begins a part of a page. */
const BLOCKS = ['table', 'pre', ...[1, 2, 3, 4, 5, 6].map((level) => `h${level} + *`)].join();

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
        const sections = childrenNamed(table, 'THEAD', 'TBODY', 'TFOOT');
        const rows = sections.flatMap((section) => childrenNamed(section, 'TR'));
        if (isLayout(table, rows.length, BLOCKS)) return `\n\n${content}\n\n`;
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
