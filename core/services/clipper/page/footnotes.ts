import { findAll, type HtmlElement, type Root } from '../../../../common/html/dom';
import { OF_NOTES } from '../../../../common/html/pageLinks';
import { decodePercent } from '../../../../common/markdown/decodePercent';

/** Not "[top]", which leads to the head of the page. */
const IN_BRACKETS = /^\s*[[(［【](?:[\d*†‡]{1,3}|[a-z]|[ivx]{2,4})[\])］】]\s*$/;
/** How many comments there are is such a number, too. */
const COMMENTS = /comment|respond|repl(?:y|ies)/i;

/** To which parts of a page a small number in its text leads. */
export function findFootnotes(body: Root): ReadonlySet<HtmlElement> {
  const links = findAll(body, 'a[href^="#"]').filter(
    (link) => link.matches(OF_NOTES) || IN_BRACKETS.test(link.textContent ?? ''),
  );
  if (links.length === 0) return new Set();
  const places = new Map(findAll(body, '[id]').map((place) => [place.getAttribute('id'), place]));
  return new Set(
    links.flatMap((link) => {
      const name = decodePercent(link.getAttribute('href')?.slice(1) ?? '');
      const place = COMMENTS.test(name) ? undefined : places.get(name);
      // The number of an answer stands in the answer itself.
      return place && !isWithin(link, place) ? [place] : [];
    }),
  );
}

function isWithin(part: HtmlElement | null, box: HtmlElement): boolean {
  return part !== null && (part === box || isWithin(part.parentElement, box));
}
