import { findDiagrams, standAlone, toPicture } from '../../../../common/markdown/drawings';
import { LAZY_SOURCES } from '../../../../common/markdown/lazySources';
import { isCopiedFromEditor, restorePictures } from './ownMarkup';
import { parseHtml } from './parseHtml';

/** What may be filled. A line of text and what is only referred to need no colours of their own. */
const SHAPES =
  ':is(rect, circle, ellipse, polygon, path[class]):not(:is(defs, marker, clipPath, mask, pattern) *)';
const FILLED = ':is([fill], [style*="fill"], :is([fill], [style*="fill"]) *)';

/** The HTML of a paste or a drop, with its diagrams as pictures: notes and boards know no drawings. */
export function readHtml(transfer: Pick<DataTransfer, 'getData'>): string {
  const html = restorePictures(transfer.getData('text/html'));
  if (isCopiedFromEditor(html)) return html;
  if (!/<(?:svg|canvas|img)/i.test(html)) return html;
  const template = parseHtml(html);
  const isLoaded = loadLazyImages(template.content);
  const diagrams = findDiagrams<Element>(template.content).filter(hasOwnLooks);
  for (const diagram of diagrams) {
    // Only its page knows what was drawn there.
    if (diagram.localName === 'canvas') {
      diagram.replaceWith('［图片］');
      continue;
    }
    standAlone(diagram);
    const picture = document.createElement('img');
    picture.alt = diagram.getAttribute('aria-label') ?? '';
    picture.src = toPicture(new XMLSerializer().serializeToString(diagram));
    diagram.replaceWith(picture);
  }
  return isLoaded || diagrams.length > 0 ? template.innerHTML : html;
}

/** Of a picture that the user hasn't scrolled to, the page shows a stand-in. */
function loadLazyImages(content: DocumentFragment): boolean {
  const waiting = [...content.querySelectorAll('img')].flatMap((image) => {
    if (!/^(?:$|data:|about:)/.test(image.getAttribute('src') ?? '')) return [];
    const sources = LAZY_SOURCES.map((name) => image.getAttribute(name)?.trim() ?? '');
    const address = sources.find((source) => /^(?:https?:)?\/\//i.test(source));
    return address ? [{ image, address: address.replace(/^\/\//, 'https://') }] : [];
  });
  for (const { image, address } of waiting) image.setAttribute('src', address);
  return waiting.length > 0;
}

/** Without the style sheets of their page, other drawings are black. Of these the words are kept. */
function hasOwnLooks(drawing: Element): boolean {
  if (drawing.querySelector('style')) return true;
  if (/fill["'\s:=]+var\(--[\w-]+\)/.test(drawing.outerHTML)) return false;
  return [...drawing.querySelectorAll(SHAPES)].every((shape) => shape.matches(FILLED));
}
