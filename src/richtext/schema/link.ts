import { isAllowedUri, Link } from '@tiptap/extension-link';
import { registerCustomProtocol } from 'linkifyjs';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { htmlAttribute, SPELLING } from './attributes';

const PROTOCOLS = ['file', 'app'];
/** Carries a target through cut and paste as it stood, where normalising would make another of it. */
const STORED_HREF = 'data-stored-href';

// The finder of links is one for the whole page. The standard extension sets it up with each editor, which it refuses once
// it has run, and clears it with each one that goes, under the feet of the others.
for (const protocol of PROTOCOLS) registerCustomProtocol(protocol);

export const NoteLink = Link.extend({
  onCreate() {},
  onDestroy() {},
  addAttributes() {
    return {
      ...this.parent?.(),
      href: { default: null, parseHTML: readTarget, renderHTML: ({ href }) => renderTarget(href) },
      ...htmlAttribute('title', 'title', null),
      reference: SPELLING,
    };
  },

  parseHTML() {
    return [{ tag: `a[${STORED_HREF}]` }, ...(this.parent?.() ?? [])];
  },
}).configure({
  openOnClick: false,
  // It would take a pasted file name for an address, and keep the selected words in its place.
  linkOnPaste: false,
  defaultProtocol: 'https',
  protocols: PROTOCOLS,
  isAllowedUri: (url, { defaultValidate }) => /^(?:file|app):\/\//i.test(url) || defaultValidate(url),
  HTMLAttributes: { rel: 'noopener noreferrer', target: '_blank' },
});

function readTarget(element: HTMLElement): string | null {
  const stored = element.getAttribute(STORED_HREF);
  if (stored && isAllowedUri(stored, PROTOCOLS)) return stored;
  return normalizeLinkHref(element.getAttribute('href'), { allowRelative: true }) || null;
}

function renderTarget(href: string | null): Record<string, string> {
  if (!href) return {};
  return normalizeLinkHref(href, { allowRelative: true }) === href ? { href } : { href, [STORED_HREF]: href };
}
