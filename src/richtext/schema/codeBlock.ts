import { type CommandProps, InputRule } from '@tiptap/core';
import { CodeBlockLowlight } from '@tiptap/extension-code-block-lowlight';
import { Fragment, type Node } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { common, createLowlight } from 'lowlight';
import { htmlAttribute, textAttribute } from './attributes';
import { plainText } from './plainText';

const highlighter = createLowlight(common);

/** As in the preview, code of no known language is plain. Guessing one would try every grammar at every key. */
export const lowlight: typeof highlighter = {
  ...highlighter,
  highlightAuto: (code) => highlighter.highlight('plaintext', code),
};

/** Code holds nothing but text. What else stands in the chosen lines, as formulas and the targets of links do, would go. */
function writeOutSources(tr: Transaction): void {
  const { doc, selection, steps } = tr;
  const before = steps.length;
  doc.nodesBetween(selection.from, selection.to, (block, position) => {
    if (!block.isTextblock) return;
    block.forEach((node, offset, index) => {
      const from = tr.mapping.slice(before).map(position + 1 + offset);
      if (node.isText) {
        const target = findLink(node);
        if (!target || target === node.text) return;
        // Of one link, a word in bold is a text of its own.
        if (findLink(block.maybeChild(index + 1)) !== target)
          tr.insertText(`](${target})`, from + node.nodeSize);
        if (findLink(block.maybeChild(index - 1)) !== target) tr.insertText('[', from);
      } else if (node.type.name !== 'hardBreak') {
        const source = plainText(Fragment.from(node));
        if (source) tr.replaceWith(from, from + node.nodeSize, doc.type.schema.text(source));
      }
    });
  });
}

function findLink(node: Node | null): string | undefined {
  const link = node?.marks.find(({ type }) => type.name === 'link');
  return link && textAttribute(link, 'href');
}

function keepSources({ tr, dispatch }: CommandProps): boolean {
  if (dispatch) writeOutSources(tr);
  return true;
}

/** `meta` holds the words behind the language of a fence. */
export const NoteCodeBlock = CodeBlockLowlight.extend({
  addAttributes() {
    return { ...this.parent?.(), ...htmlAttribute('meta', 'data-meta') };
  },

  /**
   * A typed fence stands before all that it turns into code. The rules are not taken from the parent: that is this very
   * extension as soon as it is extended once more, and the sources would be written out twice.
   */
  addInputRules() {
    return (CodeBlockLowlight.config.addInputRules?.call(this) ?? []).map(
      ({ find, handler, undoable }) =>
        new InputRule({
          find,
          undoable,
          handler: (props) => {
            const { tr } = props.state;
            const { from, to } = props.range;
            // One that was typed right before a link belongs to it.
            tr.removeMark(from, to);
            writeOutSources(tr);
            const answer = handler(props);
            tr.setSelection(TextSelection.create(tr.doc, from));
            return answer;
          },
        }),
    );
  },

  addCommands: () => ({
    setCodeBlock:
      (attributes) =>
      ({ chain }) =>
        chain().command(keepSources).setNode('codeBlock', attributes).run(),
    toggleCodeBlock:
      (attributes) =>
      ({ chain }) =>
        chain().command(keepSources).toggleNode('codeBlock', 'paragraph', attributes).run(),
  }),
}).configure({ lowlight, HTMLAttributes: { spellcheck: 'false' } });
