import { findAll, type HtmlElement, type Root } from '../../../../common/html/dom';

const RAISED = 'sup, [role="doc-noteref"]';
/** How many comments there are is such a number, too. */
const COMMENTS = /comment|respond|repl(?:y|ies)/i;
const IN_BRACKETS = /^\s*[[(［【][\d*†‡a-z]{1,3}[\])］】]\s*$/;

/** To which parts of a page a small number in its text leads. */
export function findFootnotes(body: Root): ReadonlySet<HtmlElement> {
  const links = findAll(body, 'a[href^="#"]').filter(isNumber);
  if (links.length === 0) return new Set();
  const places = new Map(findAll(body, '[id]').map((place) => [place.getAttribute('id'), place]));
  return new Set(
    links.flatMap((link) => {
      const name = decode(link.getAttribute('href')?.slice(1) ?? '');
      const place = COMMENTS.test(name) ? undefined : places.get(name);
      // The number of an answer stands in the answer itself.
      return place && !isWithin(link, place) ? [place] : [];
    }),
  );
}

function isWithin(part: HtmlElement | null, box: HtmlElement): boolean {
  return part !== null && (part === box || isWithin(part.parentElement, box));
}

function isNumber(link: HtmlElement): boolean {
  return (
    link.closest(RAISED) !== null ||
    link.querySelector(RAISED) !== null ||
    IN_BRACKETS.test(link.textContent ?? '')
  );
}

function decode(address: string): string {
  try {
    return decodeURIComponent(address);
  } catch {
    return address;
  }
}
