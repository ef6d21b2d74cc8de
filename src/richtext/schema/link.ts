import { markPasteRule } from '@tiptap/core';
import { isAllowedUri, Link } from '@tiptap/extension-link';
import { isDisguised } from '../../../common/markdown/addressEdges';
import { isStoredFilePath } from '../../../common/markdown/storedFiles';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { pasteParser } from '../paste/pasteParser';
import { htmlAttribute, SPELLING } from './attributes';
import { linkBeforeCaretPlugin } from './linkBeforeCaret';
import { linkAddressBeforeCaret, typedAddress, typedMarkdownLink } from './typedLinks';

const PROTOCOLS = ['file', 'app'];
/** Carries a target through cut and paste as it stood, where normalising would make another of it. */
export const STORED_HREF = 'data-stored-href';

export const NoteLink = Link.extend({
  // Chinese sets no blank behind a link, with which it would end.
  inclusive: false,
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

  addInputRules() {
    return [typedMarkdownLink(this.type), typedAddress(this.type)];
  },

  addKeyboardShortcuts() {
    const endLine = () => linkAddressBeforeCaret(this.editor, this.type);
    return { Enter: endLine, 'Shift-Enter': endLine };
  },

  // Those of the standard extension would only do what is switched off below.
  addProseMirrorPlugins: () => [linkBeforeCaretPlugin],

  addPasteRules() {
    const find = (text: string) =>
      pasteParser.linkify
        .match(text)
        ?.map(({ index, raw }) => ({ index, text: raw, data: { href: normalizeLinkHref(raw) } }))
        .filter(({ data }) => data.href);
    return [markPasteRule({ type: this.type, find, getAttributes: ({ data }) => data ?? null })];
  },
}).configure({
  openOnClick: false,
  // The rules above find links. The standard ones look for blanks.
  autolink: false,
  // It would take a pasted file name for an address, and keep the selected words in its place.
  linkOnPaste: false,
  defaultProtocol: 'https',
  isAllowedUri: (url, { defaultValidate }) => /^(?:file|app):\/\//i.test(url) || defaultValidate(url),
  HTMLAttributes: { rel: 'noopener noreferrer', target: '_blank' },
});

/** Whether only a note can follow it: to another one, or to a stored file. */
export function isOwnTarget(href: unknown): boolean {
  return typeof href === 'string' && (/^app:/i.test(href) || isStoredFilePath(href));
}

function readTarget(element: HTMLElement): string | null {
  const stored = element.getAttribute(STORED_HREF);
  if (stored && isAllowedUri(stored, PROTOCOLS)) return stored;
  return normalizeLinkHref(element.getAttribute('href'), { allowRelative: true }) || null;
}

function renderTarget(href: string | null): Record<string, string> {
  if (!href) return {};
  // The browser itself would follow it, at a click with Ctrl.
  if (isDisguised(href)) return { [STORED_HREF]: href };
  return normalizeLinkHref(href, { allowRelative: true }) === href ? { href } : { href, [STORED_HREF]: href };
}
