/*
 * Draws inline and block formulas alike and lets a click or Enter open the dialog for their
 * source. Saving writes the new source into the node's attributes and then takes the same way out
 * as cancelling: the dialog goes, the caret is put behind the formula and the editor gets the
 * focus back.
 */
import { GapCursor } from '@tiptap/pm/gapcursor';
import { TextSelection } from '@tiptap/pm/state';
import { NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { type KeyboardEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { textAttribute } from '../../schema/attributes';
import { Formula } from './Formula';
import { FormulaDialog } from './FormulaDialog';

/** A typeset formula, in a line or as a block. A click opens its source. */
export function MathNodeView({ node, selected, editor, getPos, updateAttributes }: ReactNodeViewProps) {
  const [editing, setEditing] = useState(false);
  const isBlock = node.type.name === 'blockMath';
  const latex = textAttribute(node, 'latex');

  // In a read-only editor the dialog stays closed.
  const open = () => setEditing(editor.isEditable);
  const openByEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    open();
  };
  const close = () => {
    // At once, because an open dialog holds the focus.
    flushSync(() => setEditing(false));
    // The click has selected the formula, which Backspace would take away.
    const position = getPos();
    if (position !== undefined) {
      const { state, view } = editor;
      const $end = state.doc.resolve(position + node.nodeSize);
      // Behind a block there may be no place for text, so a gap cursor stands between the blocks.
      // An inline formula has its paragraph's text positions around it.
      const caret = isBlock ? new GapCursor($end) : TextSelection.create(state.doc, $end.pos);
      view.dispatch(state.tr.setSelection(caret));
    }
    editor.view.focus();
  };
  const save = (changed: string) => {
    // New attributes leave the node's size as it is, so close can still reckon with the node of
    // this render.
    updateAttributes({ latex: changed });
    close();
  };

  return (
    <NodeViewWrapper
      as={isBlock ? 'div' : 'span'}
      className={`${isBlock ? 'math-block' : 'math-inline'} math-node${selected ? ' math-selected' : ''}`}
      data-drag-handle={isBlock ? '' : undefined}
    >
      <Formula
        {...{ latex, isBlock }}
        role="button"
        tabIndex={0}
        contentEditable={false}
        aria-label="编辑公式"
        title="点击编辑公式"
        onClick={open}
        onKeyDown={openByEnter}
      />
      {editing && <FormulaDialog {...{ latex, isBlock }} onSave={save} onClose={close} />}
    </NodeViewWrapper>
  );
}
