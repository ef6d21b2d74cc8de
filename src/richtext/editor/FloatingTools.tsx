import type { Editor } from '@tiptap/core';
import type { RefObject } from 'react';
import { LinkDialog } from '../../editor/dialogs/LinkDialog';
import { WikiLinkTools } from '../wikiLinks/WikiLinkTools';
import type { WYSIWYGEditorProps } from './editorFace';
import type { BlockSelect } from './useBlockSelect';
import type { ContextMenuState } from './useContextMenuRequest';
import { useEditorRerender } from './useEditorRerender';

export interface FloatingToolsProps extends Pick<WYSIWYGEditorProps, 'noteId' | 'enableTodoReferences'> {
  readonly editor: Editor;
  /** What scrolls the text. The tools lie inside it, and are positioned against it. */
  readonly containerRef: RefObject<HTMLElement | null>;
  readonly contextMenu: ContextMenuState;
  readonly blockSelect: BlockSelect;
}

/** The menus, bars and dialogs over the text. They follow the selection, while the rest of the editor stands still. */
export function FloatingTools({ editor }: FloatingToolsProps) {
  useEditorRerender(editor);
  return (
    <>
      <LinkDialog editor={editor} />
      <WikiLinkTools editor={editor} />
    </>
  );
}
