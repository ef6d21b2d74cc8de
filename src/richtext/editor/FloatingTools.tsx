import type { Editor } from '@tiptap/core';
import type { RefObject } from 'react';
import { LinkDialog } from '../../editor/dialogs/LinkDialog';
import { BlockSelectOverlay } from '../blocks/BlockSelectOverlay';
import { EditorContextMenu } from '../menus/context/EditorContextMenu';
import { CalloutToolbar } from '../menus/toolbars/CalloutToolbar';
import { LinkBubbleMenu } from '../menus/toolbars/LinkBubbleMenu';
import { TableToolbar } from '../menus/toolbars/TableToolbar';
import { SlashCommandMenu } from '../slash/SlashCommandMenu';
import { LinkedTaskMenu } from '../todos/LinkedTaskMenu';
import { TodoReferenceDialog } from '../todos/TodoReferenceDialog';
import { WikiLinkTools } from '../wikiLinks/WikiLinkTools';
import type { WYSIWYGEditorProps } from './editorFace';
import type { BlockSelect } from './useBlockSelect';
import type { ContextMenuState } from './useContextMenuRequest';
import { useEditorRerender } from './useEditorRerender';

interface FloatingToolsProps
  extends Pick<WYSIWYGEditorProps, 'noteId' | 'enableTodoReferences' | 'onBlocksMeant'> {
  readonly editor: Editor;
  /** What scrolls the text. The tools lie inside it, and are positioned against it. */
  readonly containerRef: RefObject<HTMLElement | null>;
  /**
   * Its request tells the menu what to show, and its close is what the menu calls when it is done.
   */
  readonly contextMenu: ContextMenuState;
  /**
   * The same object that the host hook gets. The selected ids live in it and not in the overlay,
   * which reads and sets them through props.
   */
  readonly blockSelect: BlockSelect;
}

/** The menus, bars and dialogs over the text. They follow the selection, while the rest of the editor stands still. */
export function FloatingTools({
  editor,
  containerRef,
  noteId,
  enableTodoReferences,
  contextMenu,
  blockSelect,
  onBlocksMeant,
}: FloatingToolsProps) {
  // The editor stays the same object while its state changes, so the props alone would give React
  // no reason to draw the tools again.
  useEditorRerender(editor);
  // For the tools that need the scrolling box as well; the dialogs get the editor alone.
  const place = { editor, containerRef };
  return (
    <>
      <EditorContextMenu
        {...place}
        menu={contextMenu.request}
        noteId={noteId}
        blockSelectActive={blockSelect.isActive}
        onToggleBlockSelect={blockSelect.toggle}
        onClose={contextMenu.close}
      />
      <LinkBubbleMenu {...place} />
      {enableTodoReferences && <TodoReferenceDialog editor={editor} noteId={noteId} />}
      {enableTodoReferences && <LinkedTaskMenu editor={editor} />}
      <LinkDialog editor={editor} />
      {!blockSelect.isActive && <TableToolbar {...place} />}
      {!blockSelect.isActive && <CalloutToolbar {...place} />}
      <SlashCommandMenu {...place} />
      <WikiLinkTools editor={editor} />
      <BlockSelectOverlay
        {...place}
        active={blockSelect.isActive}
        selectedBlocks={blockSelect.selectedIds}
        setSelectedBlocks={blockSelect.setSelectedIds}
        onBlocksMeant={onBlocksMeant}
        onExit={blockSelect.exit}
      />
    </>
  );
}
