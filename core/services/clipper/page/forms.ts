import type { HtmlDocument } from 'jsdom';
import { countLetters } from '../../../../common/html/pageParts';
import type { HtmlElement } from '../../htmlToMarkdown/dom';

/** Names of what a site asks on its own behalf. "Research", "blog-inner" and "design-info" are none. */
const SERVICE = /cookie|consent|gdpr|newsletter|subscri|comment|(?<!re)search|(?<!b)log-?in|(?<!de)sign-?in/i;
export const FIELDS = 'input, select, textarea';
const TYPED = 'input:not([type]), input[type="text" i], input[type="email" i], select, textarea';
const VISIBLE_FIELDS = `input:not([type="hidden" i], [type="submit" i], [type="button" i], [type="image" i]), select, textarea`;
/** What a reader may answer to an article. It asks for more than other forms of a site. */
const COMMENT = '[id*="comment" i], [class*="comment" i]';
/** Such words say what is asked. */
const ASKING = 'label, select, button';
/** How many letters an article has. For each field beside it, it takes as many again as a form would say about one. */
const LEAST_LETTERS = 40;
const MOST_OF_OFFER = 200;
const LETTERS_OF_FIELD = 200;

/** A search, a login, a newsletter: what a site asks on its own behalf. What could be the page's own matter stays. */
export function removeServiceForms(document: HtmlDocument): void {
  const length = document.body ? countLetters(document.body) : 0;
  for (const form of Array.from(document.querySelectorAll('form'))) {
    // Some pages lie in one form as a whole.
    const isSmall = countLetters(form) < length / 2;
    const asksLittle = form.querySelectorAll(TYPED).length <= 2 || form.matches(COMMENT);
    if (isSmall && asksLittle && isServiceForm(form)) findOffer(form, length).remove();
  }
}

/** With the words that ask for it, in a box of their own. */
function findOffer(part: HtmlElement, length: number): HtmlElement {
  const around = part.parentElement;
  const isOffer =
    around &&
    around.nodeName !== 'BODY' &&
    countLetters(around) < Math.min(MOST_OF_OFFER, length / 10) &&
    !around.querySelector('h1, img');
  return isOffer ? findOffer(around, length) : part;
}

/** By its own name, that of the part around it, or what it asks for. */
export function isServiceForm(form: HtmlElement): boolean {
  if (isNamedService(form)) return true;
  const asked = form.querySelector('input:is([type="search" i], [type="password" i], [type="email" i])');
  // An invitation asks for an address, too, but also for an answer.
  return Boolean(asked) && !form.querySelector('input[type="radio" i], textarea');
}

/** Many systems put their articles into a form, and some the whole page. What a form asks is said in fewer words. */
export function holdsArticle(form: HtmlElement): boolean {
  const letters = countLetters(form, ASKING);
  if (letters < LEAST_LETTERS || isNamedService(form)) return false;
  const fields = form.querySelectorAll(VISIBLE_FIELDS).length;
  return letters >= fields * LETTERS_OF_FIELD || letters > countLetters(findRoot(form)) / 2;
}

/** Whether one chooses between answers there. */
export function isTest(form: HtmlElement): boolean {
  const boxes = form.querySelectorAll('input[type="checkbox" i]').length;
  return boxes > 1 || Boolean(form.querySelector('input[type="radio" i]'));
}

function isNamedService(form: HtmlElement): boolean {
  const around = form.parentNode?.nodeName === 'BODY' ? null : form.parentNode;
  const names = [form, around].flatMap((part) =>
    ['id', 'class', 'role'].map((name) => part?.getAttribute(name)),
  );
  return SERVICE.test(names.join(' '));
}

function findRoot(part: HtmlElement): HtmlElement {
  return part.parentNode?.textContent == null ? part : findRoot(part.parentNode);
}
