import { sanitizeLinkHref } from '../../text/pastedText';
import { imageMarkdown } from '../imageMarkdown';
import { restoreAppAddress } from './ownMarkup';

export function imageToMarkdown(image: Element): string {
  // Browsers drop line breaks from addresses; mail programs put them into the data of long ones.
  const source = sanitizeLinkHref((image.getAttribute('src') ?? '').replace(/[\t\r\n]/g, ''));
  return (
    source && imageMarkdown(image.getAttribute('alt') ?? '', escapeDelimiters(restoreAppAddress(source)))
  );
}

function escapeDelimiters(source: string): string {
  const escaped = source.replace(/[\s<>]+/g, (delimiters) => encodeURIComponent(delimiters));
  // Drawings come as text, in which parentheses needn't come in pairs.
  return /^data:/i.test(source) ? escaped.replaceAll('(', '%28').replaceAll(')', '%29') : escaped;
}
