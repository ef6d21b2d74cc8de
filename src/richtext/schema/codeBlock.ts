import { type CommandProps, type Editor, InputRule, textblockTypeInputRule } from '@tiptap/core';
import { CodeBlockLowlight } from '@tiptap/extension-code-block-lowlight';
import { Fragment, type Node } from '@tiptap/pm/model';
import { NodeSelection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { common, createLowlight } from 'lowlight';
import { leaveSelectedBlock } from '../editor/carets';
import { htmlAttribute, textAttribute } from './attributes';
import { plainText } from './plainText';

const highlighter = createLowlight(common);

/** Begins a part of the code that has a fence and a language of its own. */
const PART = /^(?:`{3,}|~{3,})\s*[^\s`~]/;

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

/**
 * Leaves code below which its closing fence was typed, as one writes it in Markdown. Where the code itself holds a part with a
 * fence, that is what this one closes.
 */
function leaveByFence({ state, commands }: Editor): boolean {
  const { empty, $from } = state.selection;
  const code = $from.parent;
  if (!empty || code.type.name !== 'codeBlock' || $from.parentOffset < code.content.size) return false;
  const above = code.textContent.split('\n');
  const last = above.pop() ?? '';
  const opener = textAttribute(code, 'fence');
  const closes = (line: string) => line.startsWith(opener) && /^(?:`+|~+)\s*$/.test(line);
  const isInPart = above.reduce((isOpen, line) => (isOpen ? !closes(line) : PART.test(line)), false);
  if (isInPart || !closes(last)) return false;
  return commands.command(({ tr }) => {
    tr.delete($from.pos - last.length - (above.length > 0 ? 1 : 0), $from.pos);
    leaveSelectedBlock(tr.setSelection(NodeSelection.create(tr.doc, $from.before())).scrollIntoView());
    return true;
  });
}

/** `meta` holds the words behind the language of a fence, and `fence` the signs that were typed. */
export const NoteCodeBlock = CodeBlockLowlight.extend({
  addAttributes() {
    const fence = { default: '```', rendered: false };
    return { ...this.parent?.(), ...htmlAttribute('meta', 'data-meta'), fence };
  },

  addKeyboardShortcuts() {
    const keys = this.parent?.() ?? {};
    return { ...keys, Enter: (props) => leaveByFence(props.editor) || (keys.Enter?.(props) ?? false) };
  },

  /** A typed fence stands before all that it turns into code. */
  addInputRules() {
    const { find, handler } = textblockTypeInputRule({
      find: /^(`{3,}|~{3,})([^\s`~]*)\s$/,
      type: this.type,
      getAttributes: ([, fence, language]) => ({ fence, language: language || null }),
    });
    const rule = new InputRule({
      find,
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
    });
    return [rule];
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
