import type { ReactNodeViewProps } from '@tiptap/react';
import { useState } from 'react';
import { caretNear } from '../../editor/carets';
import { textAttribute } from '../../schema/attributes';
import { useEmbeddedNote } from './useEmbeddedNote';

export type EmbedState = ReturnType<typeof useEmbedState>;

/** What an embedded whiteboard shows, and what can be done with it. */
export function useEmbedState({ node, editor, getPos, deleteNode }: ReactNodeViewProps) {
  const reference = textAttribute(node, 'reference');
  const { note, isMissing } = useEmbeddedNote(reference);
  const [isEditWanted, setIsEditWanted] = useState(false);
  const [isExpanded, setIsExpanded] = useState(false);

  const edit = () => {
    editor.view.dom.blur(); // From now on letters choose drawing tools. The board may need a moment until it takes them.
    setIsEditWanted(true);
  };
  const finish = () => {
    setIsEditWanted(false);
    setIsExpanded(false);
    const { view, state } = editor;
    const position = getPos();
    if (position === undefined) return;
    view.dispatch(state.tr.setSelection(caretNear(state.doc, position + node.nodeSize)));
    view.focus();
  };
  const toggleExpanded = () => setIsExpanded(!isExpanded);

  return {
    reference,
    note,
    isMissing,
    isEditable: editor.isEditable,
    isEditing: isEditWanted && note !== undefined,
    isExpanded,
    edit,
    finish,
    toggleExpanded,
    stepBack: isExpanded ? toggleExpanded : finish,
    remove: () => {
      deleteNode();
      editor.view.focus();
    },
  };
}
