import { InputRule, mergeAttributes } from '@tiptap/core';
import { Image, type ImageOptions } from '@tiptap/extension-image';
import type { NodeType } from '@tiptap/pm/model';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { toAppAssetUrl } from '../../utils/links/linkTargets';
import { leaveInserted } from '../editor/leaveInserted';
import { htmlAttribute, SPELLING, textAttribute } from './attributes';
import { isPlainRange } from './isPlainRange';

export interface NoteImageOptions extends ImageOptions {
  readonly noteId: string | number | null;
}

/** A picture, a recording or an attached file. `href`, `linkTitle` and `linkReference` are those of a link around it. */
export const NoteImage = Image.extend<NoteImageOptions>({
  addOptions: () => ({ inline: false, allowBase64: true, HTMLAttributes: {}, resize: false, noteId: null }),

  addAttributes() {
    return {
      ...this.parent?.(),
      src: { default: null, parseHTML: readSource },
      // Left to the framework, a text like "007" would become a number.
      ...htmlAttribute('alt', 'alt', null),
      ...htmlAttribute('title', 'title', null),
      href: {
        default: null,
        parseHTML: readLink,
        renderHTML: ({ href }) => (href ? { 'data-href': href } : {}),
      },
      ...htmlAttribute('linkTitle', 'data-link-title', null),
      reference: SPELLING,
      linkReference: SPELLING,
    };
  },

  addInputRules() {
    return [pictureRule(this.type)];
  },

  renderHTML({ node, HTMLAttributes }) {
    const stored = textAttribute(node, 'src');
    const src = imageAddress(stored);
    const kept = src === stored ? {} : { 'data-stored-src': stored };
    return ['img', mergeAttributes(this.options.HTMLAttributes, HTMLAttributes, { src }, kept)];
  },
});

/** Written as in Markdown, behind a word too. */
function pictureRule(type: NodeType): InputRule {
  return new InputRule({
    find: /!\[([^[\]\n]*)\]\(((?:[^\s()]|\([^\s()]*\))+)(?:\s+["']([^"'\n]*)["'])?\)$/,
    handler: ({ state: { tr }, range, match: [, alt, src, title] }) => {
      if (!isPlainRange(tr.doc, range)) return null;
      tr.replaceRangeWith(range.from, range.to, type.create({ src, alt, title }));
      leaveInserted(tr);
      return undefined;
    },
  });
}

/** The `app://` address of a stored file; any other source as it is. */
function imageAddress(source: string): string {
  const path = source.replace(/^\.\//, '');
  const address = toAppAssetUrl(path);
  return address === path ? source : address;
}

function readLink(element: HTMLElement): string | null {
  const around = element.closest('a[href]')?.getAttribute('href');
  return element.getAttribute('data-href') ?? (normalizeLinkHref(around, { allowRelative: true }) || null);
}

/** A picture that is cut and pasted keeps the path that the note had. */
function readSource(element: HTMLElement): string | null {
  const src = element.getAttribute('src');
  const stored = element.getAttribute('data-stored-src');
  return stored && imageAddress(stored) === src ? stored : src;
}
