import { PAGE_ORIGIN, toAppAddress, toPageAddress } from '../../../../common/addresses';
import { toAppAssetUrl } from '../../../utils/links/linkTargets';
import { restoreStandIns } from './standIns';

/**
 * The Markdown behind a wiki link or a formula that was copied from a drawn note. Their HTML alone tells no more of it.
 * Nothing for other elements.
 */
export function findOwnMarkdown(element: Element): string | undefined {
  const latex = element.getAttribute('data-latex');
  if (latex) return element.getAttribute('data-type') === 'math-block' ? `$$\n${latex}\n$$` : `$${latex}$`;
  const link = element.getAttribute('data-wiki-text');
  if (link) return `[[${link}]]`;
  const target = element.getAttribute('data-wiki-target');
  return target
    ? wikiLink(target, element.getAttribute('data-wiki-section'), element.textContent)
    : undefined;
}

function wikiLink(target: string, section: string | null, text: string): string {
  const place = section ? `${target}#${section}` : target;
  return text === target ? `[[${place}]]` : `[[${place}|${text}]]`;
}

/** What is text there was meant as text. */
export function isCopiedFromEditor(html: string): boolean {
  return html.includes(' data-pm-slice="');
}

/** Of a drawn note, with what only a note can have. */
export function isCopiedFromPreview(html: string): boolean {
  return /\sclass="[^"]*\bmarkdown-(?:highlight|color-text|callout)\b/.test(html);
}

/** What was copied in a note has been made readable for other programs. */
export function restoreCopied(html: string): string {
  return restoreStandIns(restorePictures(html));
}

/** For other programs, pictures come along whole. In a note they go on naming their file, unless another computer has it. */
function restorePictures(html: string): string {
  return html.replace(
    / src="(data:[^"]*)" data-stored-src="(images\/[^"]*)"/g,
    (_whole, picture: string, stored: string) => {
      const address = toAppAssetUrl(stored);
      return isMissing(address) ? ` src="${picture}"` : ` src="${address}" data-stored-src="${stored}"`;
    },
  );
}

/** Asked at once: after its event, nothing can be read of a paste. */
function isMissing(address: string): boolean {
  const request = new XMLHttpRequest();
  try {
    request.open('HEAD', toPageAddress(address), false);
    request.send();
  } catch {
    return false;
  }
  return request.status === 404;
}

/** Pages load stored files from their own origin, which means nothing outside of them. */
export function restoreAppAddress(address: string): string {
  const origin = [PAGE_ORIGIN, location.origin].find((one) => address.startsWith(`${one}/`));
  return (origin && toAppAddress(address.slice(origin.length))) || address;
}
