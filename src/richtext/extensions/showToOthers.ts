import { colorMark } from '../../markdown/paste/html/colorMark';
import { standIn } from '../../markdown/paste/html/standIns';
import { describeTag } from '../bridge/describeTag';
import { isOwnTarget, STORED_HREF } from '../schema/link';

/** Makes copied HTML readable for programs that know no notes. Pasted here, it is again what it was. */
export function showToOthers(copied: ParentNode): void {
  for (const mark of copied.querySelectorAll('mark')) colorMark(mark, mark.dataset.color);
  for (const link of copied.querySelectorAll('a')) showLink(link);
  for (const item of copied.querySelectorAll('li[data-type="taskItem"]')) drawBox(item);
  for (const quote of copied.querySelectorAll('blockquote')) nameCallout(quote);
  // Their paragraphs would stand a line apart.
  for (const line of copied.querySelectorAll<HTMLElement>(':is(.tight > li, tr > *) > p'))
    line.style.margin = '0';
  // They draw no lines of their own, and leave no room beside them.
  for (const table of copied.querySelectorAll('table')) {
    table.border = '1';
    table.cellPadding = '5';
    table.cellSpacing = '0'; // otherwise each line is drawn twice
    table.style.borderCollapse = 'collapse';
  }
  // Selected cells get their table only after this.
  for (const row of copied.children) {
    if (row instanceof HTMLTableRowElement) for (const cell of row.cells) cell.style.border = '1px solid';
  }
}

/** Only here a link leads to another note or to a stored file. */
function showLink(link: HTMLAnchorElement): void {
  const { wikiText, wikiAlias, wikiTarget = '' } = link.dataset;
  if (wikiText !== undefined) {
    if (link.textContent === `[[${wikiText}]]`)
      link.replaceWith(standIn(link.outerHTML, 'span', wikiAlias || wikiTarget));
    return;
  }
  const href = link.getAttribute('href');
  if (!href || !isOwnTarget(href)) return;
  if (!link.hasAttribute(STORED_HREF)) link.setAttribute(STORED_HREF, href);
  link.removeAttribute('href');
}

/** A field would stand on a line of its own, or be left out. */
function drawBox(item: Element): void {
  const [field, content] = item.children;
  if (!content) return;
  field?.remove();
  content.replaceWith(...content.childNodes);
  const box = item.getAttribute('data-checked') === 'true' ? '☑' : '☐';
  item.firstElementChild?.prepend(standIn('', 'span', `${box} `));
  if (item.parentElement) item.parentElement.style.listStyleType = 'none';
}

function nameCallout(quote: Element): void {
  const line = quote.firstElementChild;
  const first = line?.firstChild;
  if (line?.localName !== 'p' || !(first instanceof Text)) return;
  const next = first.nextSibling;
  const found = describeTag(first.data, next !== null && next.nodeName !== 'BR');
  if (!found) return;
  const { tag, words } = found;
  first.data = first.data.slice(tag.length);
  first.before(standIn(tag, 'span', words));
}
