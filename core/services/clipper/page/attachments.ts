import { countLetters, HIDDEN } from '../../../../common/markdown/pageParts';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import type { Root } from './parts';

/** Documents that go with an article. The address is often that of a script, and then the words of the link name the file. */
const FILE = /\.(?:docx?|xlsx?|pptx?|pdf|wps|et|ofd|rtf|zip|rar|7z)(?:[?#].*)?$/i;
const SURROUNDINGS = 'nav *, header *, footer *, aside *';
const BOX = /^(?:DIV|SECTION|ARTICLE)$/;
const TITLE = 'h1, h2';
const ATTACHMENT = /附件|attachment/i;
const LEAST_TEXT = 50;
/** How many letters stand beside each file, as in "附件【】已下载8次". */
const MOST_BESIDE = 24;

/**
 * Attachments are often listed below the text, and the extractor takes only the text. So the lists move to its end. Answers
 * them and those that are there already, since it also drops what is nothing but links.
 */
export function joinAttachments(root: Root): readonly HtmlElement[] {
  const files = new Set(Array.from(root.querySelectorAll('a[href]')).filter(isFile));
  const lists: HtmlElement[] = [];
  const texts = new Set<HtmlElement>();
  for (const file of files) {
    const list = findList(file, files, texts);
    for (const link of Array.from(list.querySelectorAll('a[href]'))) files.delete(link);
    if (list !== file) lists.push(list);
  }
  const joined = new Map<HtmlElement, boolean>();
  return lists.filter((list) => joinText(list, joined));
}

function isFile(link: HtmlElement): boolean {
  const names = [link.textContent?.trim(), link.getAttribute('href')];
  return names.some((name) => FILE.test(name ?? '')) && !link.matches(SURROUNDINGS);
}

/**
 * The largest part around a file that holds little else. A link within a sentence is its own. The parts that hold more are kept
 * in `texts`: a page can list thousands of files, and to measure it for each takes minutes.
 */
function findList(file: HtmlElement, all: ReadonlySet<HtmlElement>, texts: Set<HtmlElement>): HtmlElement {
  let list = file;
  for (let around = file.parentNode; around && around.nodeName !== 'BODY'; around = around.parentNode) {
    if (texts.has(around)) break;
    const files = Array.from(around.querySelectorAll('a[href]')).filter((link) => all.has(link));
    const named = files.reduce((letters, link) => letters + countLetters(link), 0);
    if (countLetters(around) - named > MOST_BESIDE * files.length) {
      texts.add(around);
      break;
    }
    list = around;
  }
  return list;
}

/** False where no text stands above the list. What `joined` says of a list holds for the next one below it, too. */
function joinText(list: HtmlElement, joined: Map<HtmlElement, boolean>): boolean {
  const moving = [list];
  let above = list.previousElementSibling;
  // Such as a line that says "附件：".
  for (; above && countLetters(above) < LEAST_TEXT; above = above.previousElementSibling) {
    const isJoined = joined.get(above);
    if (isJoined !== undefined) {
      joined.set(list, isJoined);
      return isJoined;
    }
    moving.unshift(above);
  }
  const hasText = above && !above.matches(HIDDEN) && countLetters(above, 'a') >= LEAST_TEXT;
  if (!above || !hasText || !BOX.test(above.nodeName)) {
    joined.set(list, Boolean(hasText));
    return Boolean(hasText);
  }
  // Beside a whole article, the files can be anybody's.
  const isOwn =
    !above.querySelector(TITLE) || moving.some(({ textContent }) => ATTACHMENT.test(textContent ?? ''));
  if (isOwn) findText(above).append(...moving);
  return isOwn;
}

/** The extractor looks for the box whose children are the paragraphs. */
function findText(box: HtmlElement): HtmlElement {
  const half = countLetters(box) / 2;
  const inner = Array.from(box.children).find(
    (child) => BOX.test(child.nodeName) && countLetters(child) > half,
  );
  return inner ? findText(inner) : box;
}
