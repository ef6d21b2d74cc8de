import type { Markup } from './markup';

interface Part extends Markup {
  getAttribute(name: string): string | null;
  hasAttribute(name: string): boolean;
}

interface Field extends Part {
  querySelectorAll(selector: string): ArrayLike<Part>;
}

/** A search is no part of a text, and a password is for nobody's eyes. */
const TYPED = /^(?:text|number|tel|email|url|date|time|month|week|datetime-local)$/i;

/**
 * What a field of a form shows, with the blanks that keep it apart. Boxes to tick are left to the caller: in a list they are
 * tasks.
 */
export function readField(field: Field): string {
  const type = field.getAttribute('type') || 'text';
  // Pages often hide them behind a drawing of their own.
  if (type.toLowerCase() === 'radio') return field.hasAttribute('checked') ? '●' : '○';
  const words = isHidden(field) ? '' : readWords(field, type);
  return words && ` ${words} `;
}

function readWords(field: Field, type: string): string {
  const name = field.nodeName.toLowerCase();
  if (name === 'select') return readChoice(field);
  if (name === 'textarea') return field.textContent?.trim() ?? '';
  return TYPED.test(type) ? (field.getAttribute('value')?.trim() ?? '') : '';
}

/** Unless the user has chosen, the first option is shown. One without a value only asks for a choice. */
function readChoice(field: Field): string {
  const options = Array.from(field.querySelectorAll('option'));
  const chosen = options.filter((option) => option.hasAttribute('selected'));
  const shown = chosen.length > 0 || field.hasAttribute('multiple') ? chosen : options.slice(0, 1);
  return shown
    .filter((option) => option.getAttribute('value') !== '')
    .map(({ textContent }) => textContent?.trim())
    .join('、');
}

function isHidden(field: Field): boolean {
  return field.hasAttribute('hidden') || /display:\s*none/i.test(field.getAttribute('style') ?? '');
}
