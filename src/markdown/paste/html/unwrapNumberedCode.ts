import { codeText } from './code';

/** What browsers copy of a page that draws each line of code as a row. */
const CODE_STYLE = /^(?=.*white-space:\s*pre(?![\w-])).*font-family:[^;]*mono/is;

/** Many pages lay code out as a table, with the numbers of the lines beside it. */
export function unwrapNumberedCode(content: DocumentFragment): void {
  for (const table of content.querySelectorAll('table')) {
    const rows = [...table.rows].map(({ cells }) => [...cells]);
    const code = rows.flatMap((cells) => cells.at(-1) ?? []);
    const others = rows.flatMap((cells) => cells.slice(0, -1)).filter((cell) => cell.textContent.trim());
    if (table.querySelector('img, [data-latex]')) continue;
    if (code.length === 0 || !isCode(code, others)) continue;
    const lines = code.map((cell) => codeText(cell, '\n').replace(/\n$/, ''));
    const block = document.createElement(table.closest('pre') ? 'span' : 'pre');
    block.textContent = lines.join('\n');
    table.replaceWith(block);
  }
}

/** The numbers of lines are set like the code. Others are the user's data, as in a table of steps and their commands. */
function isCode(cells: readonly Element[], others: readonly Element[]): boolean {
  if ([...cells, ...others].every(isInPre)) return areLineNumbers(others);
  return others.length === 0 && cells.every((cell) => CODE_STYLE.test(cell.getAttribute('style') ?? ''));
}

function areLineNumbers(cells: readonly Element[]): boolean {
  const [first = '', ...numbers] = cells.flatMap(({ textContent }) => textContent.trim().split(/\s+/));
  return (
    /^\d*$/.test(first) && numbers.every((number, index) => Number(number) === Number(first) + index + 1)
  );
}

function isInPre(cell: Element): boolean {
  return (
    cell.closest('pre') !== null || cell.querySelector('pre')?.textContent.trim() === cell.textContent.trim()
  );
}
