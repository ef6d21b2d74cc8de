import {
  type ChainedCommands,
  type CommandProps,
  type Editor,
  InputRule,
  textblockTypeInputRule,
} from '@tiptap/core';
import { CodeBlockLowlight } from '@tiptap/extension-code-block-lowlight';
import { NodeSelection, TextSelection } from '@tiptap/pm/state';
import { common, createLowlight } from 'lowlight';
import { partTag } from '../blocks/calloutTags';
import { findSeveralBlocks, joinAsCode } from '../blocks/joinAsCode';
import { leaveTaskInQuote } from '../blocks/leaveTaskInQuote';
import { partLines } from '../blocks/partLines';
import { refuseInCell } from '../blocks/refuseInCell';
import { leaveSelectedBlock } from '../editor/carets';
import { htmlAttribute, textAttribute } from './attributes';
import { writeOutSources } from './writeOutSources';

const highlighter = createLowlight(common);

/** Begins a part of the code that has a fence and a language of its own. */
const PART = /^(?:`{3,}|~{3,})\s*[^\s`~]/;

/** As in the preview, code of no known language is plain. Guessing one would try every grammar at every key. */
export const lowlight: typeof highlighter = {
  ...highlighter,
  highlightAuto: (code) => highlighter.highlight('plaintext', code),
};

/** What is chosen together is one piece of code. */
function setCode(
  props: CommandProps,
  attributes: Readonly<Record<string, unknown>> | undefined,
  setLines: (lines: ChainedCommands) => ChainedCommands,
): boolean {
  const { tr, dispatch, state, chain } = props;
  const { codeBlock } = state.schema.nodes;
  if (refuseInCell(props)) return false;
  // A picture that one has looked at is no code.
  if (dispatch && tr.selection instanceof NodeSelection && tr.selection.node.isAtom) leaveSelectedBlock(tr);
  if (dispatch && !tr.selection.empty) partLines(tr, 'together');
  else if (dispatch) partTag(tr);
  const several = codeBlock && findSeveralBlocks(tr.selection, codeBlock);
  if (several) {
    if (dispatch) joinAsCode(tr, codeBlock, attributes);
    return true;
  }
  if (dispatch) leaveTaskInQuote(props);
  if (dispatch) writeOutSources(tr);
  return setLines(chain()).run();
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
  // Before the items, which would take Enter in code for their own.
  priority: 110,

  addAttributes() {
    const fence = { default: '```', rendered: false };
    return { ...this.parent?.(), ...htmlAttribute('meta', 'data-meta'), fence };
  },

  addKeyboardShortcuts() {
    const keys = this.parent?.() ?? {};
    const addLine = ({ commands }: Editor) => commands.newlineInCode();
    return {
      ...keys,
      Enter: (props) => leaveByFence(props.editor) || keys.Enter?.(props) || addLine(props.editor),
    };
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
    setCodeBlock: (attributes) => (props) =>
      setCode(props, attributes, (lines) => lines.setNode('codeBlock', attributes)),
    toggleCodeBlock: (attributes) => (props) =>
      setCode(props, attributes, (lines) => lines.toggleNode('codeBlock', 'paragraph', attributes)),
  }),
}).configure({ lowlight, HTMLAttributes: { spellcheck: 'false' } });
