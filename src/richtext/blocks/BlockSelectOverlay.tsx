import type { Editor } from '@tiptap/core';
import type { Transaction } from '@tiptap/pm/state';
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { findLayer } from '../../utils/dom/findFocusTrap';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { useTellWhile } from '../../utils/hooks/useTellWhile';
import { type EditorMenuProps, keepFocus } from '../menus/FloatingMenu';
import { BlockBar } from './BlockBar';
import { BlockMarks, DropLine, MarksLayer } from './BlockMarks';
import { deleteBlocks } from './chosenBlocks';
import { moveTopLevelBlocks } from './topLevelBlocks';
import { useBlockDrag } from './useBlockDrag';
import { useMeasuredBlocks } from './useMeasuredBlocks';

interface OverlayProps extends EditorMenuProps {
  readonly selectedBlocks: readonly string[];
  readonly setSelectedBlocks: (ids: readonly string[]) => void;
  readonly onBlocksMeant?: (areMeant: boolean) => void;
  /** Also clears the choice. */
  readonly onExit: () => void;
}

/** The mode in which whole blocks are chosen, to be moved, copied or deleted. */
export function BlockSelectOverlay({ active, ...props }: OverlayProps & { readonly active: boolean }) {
  return active && <Overlay {...props} />;
}

function Overlay(props: OverlayProps) {
  const { editor, containerRef, selectedBlocks, setSelectedBlocks, onExit } = props;
  // The text makes room for the check buttons, before it is measured.
  useLayoutEffect(() => {
    const container = containerRef.current;
    container?.setAttribute('data-block-select', '');
    return () => container?.removeAttribute('data-block-select');
  }, [containerRef]);
  const blocks = useMeasuredBlocks({ editor, containerRef });
  const selected = new Set(selectedBlocks);
  const chosen = blocks.filter(({ id }) => selected.has(id));
  // The caret stays in the text meanwhile. Who has written or clicked there since goes on there.
  const [isBackInText, setBackInText] = useState(false);
  useEffect(() => {
    const hear = ({ transaction }: { readonly transaction: Transaction }) =>
      isByUser(transaction) && setBackInText(true);
    editor.on('transaction', hear);
    return () => void editor.off('transaction', hear);
  }, [editor]);
  const areMeant = chosen.length > 0 && !isBackInText;
  useTellWhile(areMeant, props.onBlocksMeant);
  const choose = (ids: readonly string[]) => {
    // Delete would take a letter of the title.
    if (isInTitle(editor)) editor.view.focus();
    setBackInText(false);
    setSelectedBlocks(ids);
  };
  const selectAll = () => choose(blocks.map(({ id }) => id));
  const deleteByKey = ({ target }: KeyboardEvent) =>
    areMeant && isTextOrNobody(target, editor) && deleteBlocks(editor, chosen);
  useModeKeys(editor, selectAll, deleteByKey, onExit);
  const { drag, handlers } = useBlockDrag({
    containerRef,
    blocks,
    selectedIds: selectedBlocks,
    onToggle: (id) =>
      choose(selected.has(id) ? selectedBlocks.filter((one) => one !== id) : [...selectedBlocks, id]),
    onDrop: ({ movingIds, dropIndex }) => {
      moveTopLevelBlocks(editor, blocks, movingIds, dropIndex);
      setSelectedBlocks([]);
    },
  });

  return (
    <>
      <BlockBar
        editor={editor}
        chosen={chosen}
        total={blocks.length}
        onSelectAll={selectAll}
        onClear={() => setSelectedBlocks([])}
        onExit={onExit}
      />
      <MarksLayer {...handlers} onMouseDown={keepFocus}>
        <BlockMarks blocks={blocks} selectedIds={selectedBlocks} movingIds={drag?.movingIds} />
        {drag && <DropLine blocks={blocks} drag={drag} />}
      </MarksLayer>
    </>
  );
}

function isInTitle({ view }: Editor): boolean {
  const { activeElement } = document;
  const note = view.dom.closest('[data-zezar-note-editor]');
  return activeElement instanceof HTMLInputElement && note !== null && note.contains(activeElement);
}

/** Changes from elsewhere leave the caret in its place. */
function isByUser(transaction: Transaction): boolean {
  const isQuiet = transaction.getMeta('preventUpdate') || transaction.getMeta('addToHistory') === false;
  return !isQuiet && (transaction.selectionSet || transaction.docChanged);
}

/** A board in the text has keys of its own. */
const isTextOrNobody = (target: EventTarget | null, { view }: Editor) =>
  target === view.dom || target === document.body;

/**
 * Heard on the window, ahead of the editor. A field, such as the note's title, keeps its own keys, and so do a dialog or menu over
 * the text, and the text itself where `onDelete` answers that nothing was deleted.
 */
function useModeKeys(
  editor: Editor,
  onSelectAll: () => void,
  onDelete: (event: KeyboardEvent) => boolean,
  onExit: () => void,
): void {
  const hear = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, target } = event;
    const isSelectAll = (ctrlKey || metaKey) && key.toLowerCase() === 'a';
    const isDelete = key === 'Delete' || key === 'Backspace';
    if ((!isSelectAll && !isDelete && key !== 'Escape') || isImeComposing(event)) return;
    if (target instanceof Element) {
      const isOver = findLayer(target) !== findLayer(editor.view.dom);
      if (isOver || target.matches('input, textarea')) return;
    }
    if (isDelete && !onDelete(event)) return;
    event.preventDefault();
    event.stopPropagation();
    if (isSelectAll) onSelectAll();
    else onExit();
  });
  useEffect(() => {
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, []);
}
