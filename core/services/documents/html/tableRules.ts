import type { HtmlElement, Rule } from '../../htmlToMarkdown/dom';
import { fillGrid, isLayout } from '../../htmlToMarkdown/tableRules';
import { markdownTable } from '../textUtils';

/** Forms of word processors have headings in cells of their own. With text below, a heading begins a part of a page. */
const TEXT_BLOCKS = ['pre', ...[1, 2, 3, 4, 5, 6].map((level) => `h${level} + *`)].join();
const BLOCKS = `table, ${TEXT_BLOCKS}`;

/**
 * Word processors mark no header cells, so the first row of every table is taken for its header. Web pages and mails
 * are arranged by tables with others inside; `hasForms` says that such a table can be a form, as in offices.
 */
export function createTableRules(hasForms = false): readonly Rule[] {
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
        const rows = rowsOf(table);
        const around = findTableAround(table);
        if (hasForms && around && isForm(around)) {
          const lines = rows.map((row) => Array.from(row.children).map(readText).filter(Boolean).join(' '));
          return `\n\n${lines.join('\n')}\n\n`;
        }
        if (isLayout(table, rows.length, hasForms && isForm(table) ? TEXT_BLOCKS : BLOCKS))
          return `\n\n${content}\n\n`;
        const blocks = [
          ...childrenNamed(table, 'CAPTION').map(readText),
          markdownTable(fillGrid(rows, readText)),
        ];
        return `\n\n${blocks.join('\n\n')}\n\n`;
      },
    },
  ];
}

function findTableAround({ parentNode }: HtmlElement): HtmlElement | null {
  return parentNode && parentNode.nodeName !== 'TABLE' ? findTableAround(parentNode) : parentNode;
}

/** Several rows hold several values: they belong together. */
function isForm(table: HtmlElement): boolean {
  const isFilled = (cell: HtmlElement) => Boolean(cell.textContent?.trim());
  return rowsOf(table).filter((row) => Array.from(row.children).filter(isFilled).length > 1).length > 1;
}

function rowsOf(table: HtmlElement): HtmlElement[] {
  const sections = childrenNamed(table, 'THEAD', 'TBODY', 'TFOOT');
  return sections.flatMap((section) => childrenNamed(section, 'TR'));
}

function childrenNamed(parent: HtmlElement, ...names: string[]): HtmlElement[] {
  return Array.from(parent.children).filter((child) => names.includes(child.nodeName));
}
