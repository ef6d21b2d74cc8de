/*
 * Marks `[[...]]` text as a link, both when its last bracket is typed and when it is pasted.
 * `findWikiLinks` supplies the place and the attributes for both rules, and `isPlainRange` decides
 * whether the mark may go there. The brackets stay in the document as text. At rendering, a target
 * that is known to be missing gets a class of its own.
 */
import { InputRule, Mark, mergeAttributes, PasteRule } from '@tiptap/core';
import { htmlAttribute, textAttribute } from './attributes';
import { findWikiLinks } from './findWikiLinks';
import { isPlainRange } from './isPlainRange';

interface WikiLinkOptions {
  /** Without it no link is shown as leading nowhere. */
  readonly isTargetExists: ((link: string) => boolean) | null;
  readonly HTMLAttributes: Record<string, string>;
}

/** Only dresses the text `[[target#section|alias]]`, which is what is stored. */
export const WikiLink = Mark.create<WikiLinkOptions>({
  name: 'wikiLink',
  inclusive: false,
  exitable: true,
  spanning: false,

  addOptions: () => ({ isTargetExists: null, HTMLAttributes: { class: 'markdown-wiki-link' } }),

  addAttributes: () => ({
    ...htmlAttribute('text', 'data-wiki-text'),
    ...htmlAttribute('target', 'data-wiki-target'),
    ...htmlAttribute('alias', 'data-wiki-alias'),
    ...htmlAttribute('section', 'data-wiki-section'),
  }),

  parseHTML: () => [{ tag: 'a[data-wiki-target]' }],

  renderHTML({ mark, HTMLAttributes }) {
    const missing = isMissing(textAttribute(mark, 'text'), this.options);
    const state = missing ? { class: 'markdown-wiki-link-not-found' } : {};
    return ['a', mergeAttributes(this.options.HTMLAttributes, HTMLAttributes, state), 0];
  },

  addInputRules() {
    const rule = new InputRule({
      find: (text) => {
        // The cheap `endsWith` comes first, as this runs on typing. Only the last link counts, and
        // only if it reaches the very end, since the range is measured back from the caret.
        const link = text.endsWith(']]') ? findWikiLinks(text).at(-1) : undefined;
        return link && link.index + link.text.length === text.length
          ? { ...link, data: link.attributes }
          : null;
      },
      handler: ({ state: { tr }, range, match }) => {
        if (!isPlainRange(tr.doc, range)) return null;
        const [text] = match;
        // What was just typed is not in the document yet.
        const caret = Math.max(range.from, Math.min(tr.selection.from, range.to));
        // Inserts just the part that is still to come. For "[[a]]" with "[[a]" at 1 to 5, `caret`
        // is 5 and `slice(4)` gives "]"; the mark then covers 1 to 6. Dropping the stored mark
        // keeps the next letter out of the link.
        tr.insertText(text.slice(caret - range.from), caret, range.to)
          .addMark(range.from, range.from + text.length, this.type.create(match.data))
          .removeStoredMark(this.type)
          .setMeta('addToHistory', false);
        return undefined;
      },
    });
    return [rule];
  },

  addPasteRules() {
    const rule = new PasteRule({
      find: (text) => findWikiLinks(text).map((link) => ({ ...link, data: link.attributes })),
      handler: ({ state: { tr }, range, match }) => {
        // The pasted text is already in the document, so the mark is all that is added. In a range
        // that isn't plain the text stays as it is.
        if (isPlainRange(tr.doc, range)) tr.addMark(range.from, range.to, this.type.create(match.data));
      },
    });
    return [rule];
  },
});

function isMissing(link: string, { isTargetExists }: WikiLinkOptions): boolean {
  try {
    // Only a plain `false` counts as missing. Without a lookup the result is `undefined`, and the
    // link looks normal.
    return link !== '' && isTargetExists?.(link) === false;
  } catch {
    // A link that can't be looked up is not shown as broken.
    return false;
  }
}
