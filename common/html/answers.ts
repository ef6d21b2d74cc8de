import { findAll, type HtmlElement, type HtmlNode, isElement, type Root, unwrap } from './dom';
import { unfold } from './hidden';
import { countLetters } from './pageParts';

const QUESTIONS = ':is(h1, h2, h3, h4, h5, h6, dt) :is(button, [aria-controls])';
/** Many have no heading around them. */
const SWITCHES = [
  ':is(button, [role="button"])',
  ':is([aria-expanded], [aria-controls], [class*="accordion"], [class*="faq"])',
  ':not([aria-haspopup], :is(nav, header, footer) *)',
].join('');
const LINKS = 'a, button, [role="button"]';
/** Such a switch unfolds the rest of a text, and says nothing itself. */
const MORE =
  /^(?:(?:点击|展开|阅读|查看|显示|加载)*(?:全文|全部|更多)|展开|收起|(?:(?:read|show|see|view|load) )?(?:more|all|less))$/i;
const HEADING = /^(?:H[1-6]|DT)$/;
const LONGEST_BEGINNING = 1000;

/** Lists of questions fold their answers, and each question is a button. Here both become text like any other. */
export function showAnswers(root: Root): void {
  const questions = findAll(root, 'button, [role="button"], [aria-controls]').filter((one) =>
    one.matches(`${QUESTIONS}, ${SWITCHES}`),
  );
  if (questions.length === 0) return;
  // The first of a name counts. To look for each in the page would take minutes where there are thousands.
  const parts = Array.from(root.querySelectorAll('[id]'), (part) => [part.getAttribute('id'), part] as const);
  const named = new Map(parts.reverse());
  for (const question of questions) {
    const heading = findHeading(question);
    const below = (heading ?? findLine(question)).nextElementSibling;
    const words = question.textContent?.trim();
    if (!heading && !(words && below && isText(below))) continue;
    const answer = named.get(question.getAttribute('aria-controls') || null) ?? below;
    if (answer && !answer.matches('nav, [role="menu"]')) unfold(answer);
    if (!heading && below) unfold(below);
    if (!heading && words && MORE.test(words)) continue;
    // Signs such as "+".
    for (const sign of findAll(question, '[aria-hidden="true"]')) sign.remove();
    if (question.nodeName === 'BUTTON') unwrap(question);
  }
}

/** A folded text can stand there twice: its beginning with such a switch, and then the whole. */
export function removeBeginnings(root: Root): void {
  for (const more of findAll(root, LINKS)) {
    const words = toLetters(more);
    if (!MORE.test(words)) continue;
    for (let part = more.parentElement; part; part = part.parentElement) {
      const beginning = toLetters(part).replace(words, '');
      if (beginning.length > LONGEST_BEGINNING) break;
      const whole = part.nextElementSibling;
      if (!whole || !beginning || !toLetters(whole).startsWith(beginning)) continue;
      part.remove();
      break;
    }
  }
}

function toLetters(part: HtmlElement): string {
  return readStart(part, 2 * LONGEST_BEGINNING).replace(/[^\p{L}\p{N}]+/gu, '');
}

/** The rest of a part can be a list of thousands that have such a switch each. */
function readStart(node: HtmlNode, length: number): string {
  if (!isElement(node)) return node.nodeName === '#text' ? (node.textContent ?? '').slice(0, length) : '';
  let text = '';
  for (let inner = node.firstChild; inner && text.length < length; inner = inner.nextSibling)
    text += readStart(inner, length - text.length);
  return text;
}

/** Whether a button is the whole of a heading. One beside other words copies a link or edits the text. */
export function isQuestion(button: HtmlElement): boolean {
  return findHeading(button) !== null;
}

function findHeading(button: HtmlElement): HtmlElement | null {
  const words = button.textContent?.trim();
  let around = button.parentElement;
  while (words && around?.textContent?.trim() === words) {
    if (HEADING.test(around.nodeName)) return around;
    around = around.parentElement;
  }
  return null;
}

/** The largest part that holds nothing but the question. */
function findLine(question: HtmlElement): HtmlElement {
  const around = question.parentElement;
  return around && around.textContent?.trim() === question.textContent?.trim() ? findLine(around) : question;
}

/** Menus and what shares a page consist of links and buttons. Dialogs and hints say by their role what they are. */
function isText(part: HtmlElement): boolean {
  return (
    part.matches(':is(div, section, p, dd):is(:not([role]), [role="region"])') &&
    countLetters(part, LINKS) > countLetters(part) / 2
  );
}
