import { isOwnAddress } from '../../../common/addresses';
import { BOARD_LABEL } from '../../../common/markdown/noteAddresses';
import { useStore } from '../../store/useStore';
import { findScrollParent } from '../../utils/dom/findScrollParent';
import { endCopy, untilCopied } from '../../utils/dom/untilCopied';
import { CALLOUT_LOOKS } from '../dialect/calloutTypes';
import { mathHtml } from '../mathHtml';
import { colorMark } from '../paste/html/colorMark';
import { restoreAppAddress } from '../paste/html/ownMarkup';
import { standIn } from '../paste/html/standIns';
import { embedPictures } from '../paste/pictures/embedPictures';
import { makeElement } from './makeElement';

const SCHEME = 'app://';
const BOARD = `${SCHEME}whiteboard/`;
const PICTURES = `img[src][data-original-src^="${SCHEME}images/"]`;

/** What other programs can't show or say. A note gets each as it was. */
const OWN_PARTS: readonly (readonly [selector: string, write: (part: HTMLElement) => HTMLElement])[] = [
  // Before the parts of their titles.
  ['.markdown-callout-header', (header) => nameBox(header, writeTag(header))],
  ['.markdown-container-header:not(summary)', (header) => nameBox(header, header.outerHTML)],
  ['[data-latex]', writeFormula],
  ['.task-list-checkbox', drawBox],
  ['[data-stored-file]', (file) => standIn(file.outerHTML, 'span', file.dataset.storedName ?? '')],
  ['.markdown-audio', nameRecording],
  ['mark', copyMark],
  ['.markdown-wiki-link-embed', keepEmbed],
  [`a[href^="${BOARD}"]`, nameBoard],
];

/**
 * The browser copies what stands on the page once its event is over. Until the next frame, copies that others can read stand there
 * for the selected parts. Pictures would have to load again if they had another address meanwhile.
 */
export function copyForOthers(page: HTMLElement): void {
  endCopy();
  const selection = getSelection();
  if (!selection) return;
  const ends: (() => void)[] = [];
  const scroller = findScrollParent(page.firstElementChild ?? page);
  const scrollTop = scroller?.scrollTop;
  const select = (selector: string) =>
    [...page.querySelectorAll<HTMLElement>(selector)].filter((part) => selection.containsNode(part));
  const show = (copy: HTMLElement, part: HTMLElement) => {
    const { display } = part.style;
    part.before(copy);
    part.style.display = 'none';
    ends.push(() => {
      copy.remove();
      part.style.display = display;
      if (part.style.length === 0) part.removeAttribute('style'); // marks with one look different
    });
  };

  // The browser leaves out what is folded.
  for (const fold of page.querySelectorAll('details:not([open])')) {
    // One at the start of the page is selected from its title on.
    if (!selection.containsNode(fold, true)) continue;
    fold.setAttribute('open', '');
    ends.push(() => fold.removeAttribute('open'));
  }
  ends.push(wrapWords(page, selection));
  for (const [copy, image] of copyPictures(select(PICTURES) as HTMLImageElement[])) show(copy, image);
  for (const [selector, write] of OWN_PARTS) for (const part of select(selector)) show(write(part), part);
  for (const link of page.querySelectorAll('a')) {
    if (selection.containsNode(link, true)) ends.push(...hideTarget(link));
  }
  untilCopied(() => {
    for (const end of ends) end();
    // At its end, a page that was shorter meanwhile would stay further up.
    if (scroller && scrollTop !== undefined) scroller.scrollTop = scrollTop;
  });
}

/** LibreOffice leaves out words that stand bare in an element which it doesn't know. */
function wrapWords(page: HTMLElement, selection: Selection): () => void {
  const parents = [...page.querySelectorAll('details, summary')];
  const words = parents
    .flatMap(({ childNodes }) => [...childNodes])
    .filter((node) => node instanceof Text && node.data.trim() && selection.containsNode(node, true));
  const moveWords = (move: (text: Node) => void) => {
    if (words.length === 0) return;
    const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
    words.forEach(move);
    if (anchorNode && focusNode) selection.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset);
  };
  moveWords((text) => {
    const wrap = document.createElement('span');
    text.parentNode?.replaceChild(wrap, text);
    wrap.append(text);
  });
  return () => moveWords((text) => text.parentElement?.replaceWith(text));
}

function copyPictures(
  images: readonly HTMLImageElement[],
): (readonly [HTMLImageElement, HTMLImageElement])[] {
  const copies = images.map((image) => [image.cloneNode() as HTMLImageElement, image] as const);
  for (const [{ dataset }] of copies) dataset.storedSrc = dataset.originalSrc?.slice(SCHEME.length);
  embedPictures(copies.map(([copy]) => copy));
  return copies.filter(([copy]) => copy.src.startsWith('data:'));
}

function writeFormula({ dataset: { latex = '', type } }: HTMLElement): HTMLElement {
  const isBlock = type === 'math-block';
  const sign = isBlock ? '$$' : '$';
  return standIn(mathHtml(latex, isBlock, false), isBlock ? 'div' : 'span', sign + latex + sign);
}

function drawBox(part: HTMLElement): HTMLElement {
  const isTicked = part.querySelector('input')?.checked;
  return standIn(`<input type="checkbox"${isTicked ? ' checked' : ''}>`, 'span', isTicked ? '☑ ' : '☐ ');
}

function nameRecording(player: HTMLElement): HTMLElement {
  const address = restoreAppAddress(player.querySelector('audio')?.src ?? '').replace(SCHEME, '');
  return standIn(
    makeElement('img', { alt: '录音' }).outerHTML.replace('<img', `<img src="${address}"`),
    'span',
    '录音',
  );
}

/** Its sign and its title would stand on lines of their own. */
function nameBox(header: HTMLElement, own: string): HTMLElement {
  const [icon, name] = header.children;
  return standIn(own, 'div', makeElement('strong', {}, `${icon?.textContent} `, ...copyContent(name)));
}

function writeTag({ parentElement: box, lastElementChild: name }: HTMLElement): string {
  const [, type = 'note'] = / markdown-callout-(\w+)/.exec(box?.className ?? '') ?? [];
  const isNamed = name?.textContent !== CALLOUT_LOOKS.get(type)?.label;
  return makeElement('p', {}, `[!${type}]`, ...(isNamed ? [' ', ...copyContent(name)] : [])).outerHTML;
}

function copyContent(element?: Element | null): Node[] {
  return [...(element?.childNodes ?? [])].map((node) => node.cloneNode(true));
}

function copyMark(mark: HTMLElement): HTMLElement {
  const copy = mark.cloneNode(true) as HTMLElement;
  colorMark(copy, / markdown-highlight-(\S+)/.exec(mark.className)?.[1]);
  return copy;
}

function keepEmbed(embed: HTMLElement): HTMLElement {
  const { embedTarget = '', embedSection } = embed.dataset;
  const line = makeElement('p', {}, `![[${embedTarget}${embedSection ? `#${embedSection}` : ''}]]`);
  return standIn(line.outerHTML, 'div', ...copyContent(embed));
}

/** Its link says no more than that there is one, unless the user has named it. */
function nameBoard(link: HTMLElement): HTMLElement {
  const reference = link.getAttribute('href')?.slice(BOARD.length);
  const { notes } = useStore.getState();
  const board = notes.find(({ id, sync_id }) => sync_id === reference || String(id) === reference);
  const words = link.textContent;
  return standIn(link.outerHTML, 'span', (words === BOARD_LABEL && board?.title) || words);
}

/** It leads nowhere outside, and can hold the key of this window. */
function hideTarget(link: HTMLAnchorElement): (() => void)[] {
  const target = link.getAttribute('href');
  if (!target || !(target.startsWith(SCHEME) || link.origin === location.origin || isOwnAddress(link.href)))
    return [];
  link.removeAttribute('href');
  if (target.startsWith(SCHEME)) link.dataset.storedHref = target;
  return [
    () => {
      link.setAttribute('href', target);
      delete link.dataset.storedHref;
    },
  ];
}
