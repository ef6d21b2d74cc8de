import { findAll, type HtmlElement, type HtmlNode, isBlock, type Maker, type Root, styleOf } from './dom';

/** A search is no part of a text, and a password is for nobody's eyes. */
const TYPED = /^(?:text|number|tel|email|url|date|time|month|week|datetime-local)$/i;

/**
 * Notes know no fields, so each becomes what it shows. Only the boxes of tasks stay. This comes last: by its fields one tells what a
 * form is for.
 */
export function writeFields(root: Root, maker: Maker): void {
  for (const field of findAll(root, 'input, select, textarea')) {
    if (!field.matches('input[type="checkbox" i]')) {
      const [first = '', ...lines] = readField(field).split('\n');
      field.replaceWith(first, ...lines.flatMap((line) => [maker.createElement('br'), line]));
    } else if (!beginsItem(field)) {
      field.replaceWith(field.hasAttribute('checked') ? '☑ ' : '☐ ');
    }
  }
}

function beginsItem({ previousSibling, parentElement }: HtmlNode): boolean {
  for (let before = previousSibling; before; before = before.previousSibling) {
    if (before.nodeName !== '#comment' && before.textContent?.trim()) return false;
  }
  return parentElement !== null && (parentElement.nodeName === 'LI' || beginsItem(parentElement));
}

function setApart({ previousSibling, nextSibling }: HtmlElement, words: string): string {
  const [before, after] = [previousSibling, nextSibling].map((beside) =>
    words && beside && !isBlock(beside) ? ' ' : '',
  );
  return `${before}${words}${after}`;
}

function readField(field: HtmlElement): string {
  const type = field.getAttribute('type') || 'text';
  // Pages often hide them behind a drawing of their own.
  if (type.toLowerCase() === 'radio') return field.hasAttribute('checked') ? '●' : '○';
  return isHidden(field) ? '' : setApart(field, readWords(field, type));
}

function readWords(field: HtmlElement, type: string): string {
  const name = field.nodeName.toLowerCase();
  if (name === 'select') return readChoice(field);
  if (name === 'textarea') return field.textContent?.trim() ?? '';
  return TYPED.test(type) ? (field.getAttribute('value')?.trim() ?? '') : '';
}

/** Unless the user has chosen, the first option is shown. One without a value only asks for a choice. */
function readChoice(field: HtmlElement): string {
  const options = findAll(field, 'option');
  const chosen = options.filter((option) => option.hasAttribute('selected'));
  const shown = chosen.length > 0 || field.hasAttribute('multiple') ? chosen : options.slice(0, 1);
  return shown
    .filter((option) => option.getAttribute('value') !== '')
    .map(({ textContent }) => textContent?.trim())
    .join('、');
}

function isHidden(field: HtmlElement): boolean {
  return field.hasAttribute('hidden') || /display:\s*none/i.test(styleOf(field));
}
