import { parseTodoReferenceHref } from '../../../common/markdown/todoReferences';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { isCopiedFromEditor, restoreAppAddress, restoreCopied } from '../../markdown/paste/html/ownMarkup';
import { parsePastedHtml } from '../../markdown/paste/html/parsePastedHtml';
import { restoreOwnParts } from '../../markdown/paste/html/restoreOwnParts';
import { takeTick } from '../../markdown/paste/html/takeTick';
import { isInk } from './isInk';

/**
 * Prepares HTML for the editor, which takes from it only the nodes and attributes that it knows. Links lose targets
 * that can't be trusted, and formulas in any form become those of the editor.
 */
export function sanitizePastedHtml(html: string): string {
  const template = parsePastedHtml(restoreCopied(html));
  const { content } = template;
  const isForeign = !isCopiedFromEditor(html);
  if (isForeign) restoreOwnParts(content);
  for (const link of content.querySelectorAll('a[href]')) {
    const href = normalizeLinkHref(link.getAttribute('href'), { allowRelative: true });
    // Places within a page aren't copied along.
    if (href && !(isForeign && href.startsWith('#'))) link.setAttribute('href', href);
    else link.removeAttribute('href');
  }
  // A preview links the words of a task to its todo, and here the task is linked.
  for (const link of content.querySelectorAll('li[data-todo-ref] a[href*="/todo/"]')) {
    const address = restoreAppAddress(link.getAttribute('href') ?? '');
    if (parseTodoReferenceHref(address)) link.replaceWith(...link.childNodes);
  }
  for (const caption of content.querySelectorAll('caption')) putBefore(caption);
  if (isForeign) {
    for (const block of content.querySelectorAll(BLOCKS)) makeLine(block);
    for (const heading of content.querySelectorAll(':is(h1, h2, h3, h4, h5, h6):has(img)'))
      takePicturesOut(heading);
    for (const code of content.querySelectorAll<HTMLElement>(':is(td, th) code')) keepIndentation(code);
    for (const list of content.querySelectorAll('ul, ol')) makeTasks(list);
    dropUsualLooks(content);
    for (const span of content.querySelectorAll<HTMLElement>('span[style*="color"]')) {
      if (isInk(span.style.color)) span.style.color = '';
    }
  } else {
    // The editor takes a last break for the filling of an empty line.
    for (const end of content.querySelectorAll('p > br:last-child')) {
      if (end.previousSibling && !end.nextSibling) end.after(end.cloneNode());
    }
  }
  return template.innerHTML;
}

/** The editor's reader takes them for words of a line, such as the terms of a manual. */
const BLOCKS = 'center, details, dialog, dt, main, nav, summary';

function makeLine(block: Element): void {
  const line = document.createElement('div');
  line.append(...block.childNodes);
  block.replaceWith(line);
}

function keepIndentation(code: HTMLElement): void {
  if (!code.textContent.startsWith('\u00a0')) return;
  code.textContent = code.textContent.replaceAll('\u00a0', ' ');
  code.style.whiteSpace = 'pre';
}

/** Within a table, the editor has no place for words. */
function putBefore(caption: Element): void {
  const line = document.createElement(caption.querySelector('p, div') ? 'div' : 'p');
  line.append(...caption.childNodes);
  caption.closest('table')?.before(line);
  caption.remove();
}

/** To the editor a picture is a block, at which a heading would end: of a title behind a logo, only the words would be left. */
function takePicturesOut(heading: Element): void {
  const before = document.createRange();
  let last = heading;
  for (const picture of heading.querySelectorAll('img')) {
    if (!heading.contains(picture)) continue;
    const link = heading.contains(picture.closest('a')) ? picture.closest('a') : null;
    const part = link?.textContent.trim() === '' ? link : picture;
    before.setStart(heading, 0);
    before.setEndBefore(part);
    if (String(before).trim()) {
      last.after(part);
      last = part;
    } else heading.before(part);
  }
  if (!heading.textContent.trim()) heading.remove();
}

/** A browser copies along how the page draws its headings, cells, links and ticked tasks. In a note they have looks of their own. */
function dropUsualLooks(content: DocumentFragment): void {
  for (const heading of content.querySelectorAll<HTMLElement>(':is(h1, h2, h3, h4, h5, h6, th)[style]')) {
    heading.style.fontWeight = '';
  }
  for (const cell of content.querySelectorAll<HTMLElement>(':is(th, td)[style]')) {
    if (cell.style.textAlign === 'left') cell.style.textAlign = '';
  }
  const ticked = '[data-checked="true"]';
  for (const part of content.querySelectorAll<HTMLElement>(`:is(a[href], ${ticked}, ${ticked} *)[style]`)) {
    part.style.textDecoration = '';
  }
}

/** A list holds either tasks or other items, so one with both is parted. */
function makeTasks(list: Element): void {
  const items = [...list.children];
  const ticks = items.map((item) => (item.localName === 'li' ? takeTick(item) : undefined));
  if (ticks.every((tick) => tick === undefined)) return;

  let run: Element | undefined;
  for (const [index, item] of items.entries()) {
    const tick = ticks[index];
    if (!run || (tick === undefined) !== (ticks[index - 1] === undefined)) {
      run = tick === undefined ? (list.cloneNode() as Element) : document.createElement('ul');
      if (tick !== undefined) run.setAttribute('data-type', 'taskList');
      list.before(run);
    }
    if (tick !== undefined) {
      item.setAttribute('data-type', 'taskItem');
      item.setAttribute('data-checked', String(tick));
    }
    run.append(item);
  }
  list.remove();
}
