import { CodeBlockLowlight } from '@tiptap/extension-code-block-lowlight';
import { common, createLowlight } from 'lowlight';
import { htmlAttribute } from './attributes';

const highlighter = createLowlight(common);

/** As in the preview, code of no known language is plain. Guessing one would try every grammar at every key. */
export const lowlight: typeof highlighter = {
  ...highlighter,
  highlightAuto: (code) => highlighter.highlight('plaintext', code),
};

/** `meta` holds the words behind the language of a fence. */
export const NoteCodeBlock = CodeBlockLowlight.extend({
  addAttributes() {
    return { ...this.parent?.(), ...htmlAttribute('meta', 'data-meta') };
  },
}).configure({ lowlight, HTMLAttributes: { spellcheck: 'false' } });
