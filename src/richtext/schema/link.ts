import { isAllowedUri, Link } from '@tiptap/extension-link';
import { normalizeLinkHref } from '../../editor/markdown/links/normalizeLinkHref';
import { htmlAttribute, SPELLING } from './attributes';

const PROTOCOLS = ['file', 'app'];
/** Carries a target through cut and paste as it stood, where normalising would make another of it. */
const STORED_HREF = 'data-stored-href';

export const NoteLink = Link.extend({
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
