/*
 * Lays out one editor from top to bottom: the banner for a waiting outside text, the scrolling box
 * with the text and its tools, and the toolbar for selections. One ref to the scrolling box serves
 * the hooks, the file drops and the floating tools. Block selection and the context menu have
 * their state made here, and both the host hook and the tools get the same objects.
 */
import Box from '@mui/material/Box';
import { styled } from '@mui/material/styles';
import type { Editor } from '@tiptap/core';
import { EditorContent } from '@tiptap/react';
import { type MouseEvent, useEffect, useRef } from 'react';
import { SelectionToolbar } from '../../editor/selection/SelectionToolbar';
import { useCalmOpening } from '../../markdown/preview/useCalmOpening';
import { useFloatingTableScrollbar } from '../../ui/tableScrollbar/useFloatingTableScrollbar';
import { editorSx } from '../styles/editorSx';
import { takeFileDrops } from '../uploads/fileDrops';
import { caretAtEnd } from './carets';
import type { OpenEditor } from './createEditor';
import type { WYSIWYGEditorProps } from './editorFace';
import { FloatingTools } from './FloatingTools';
import { answerWikiLinkClick } from './linkClicks';
import { RemoteVersionBanner } from './RemoteVersionBanner';
import { useBlockSelect } from './useBlockSelect';
import { useContextMenuRequest } from './useContextMenuRequest';
import { useHost } from './useHost';

/** The text of an editor, and all that lies around and over it. */
export function EditorSurface(props: WYSIWYGEditorProps & OpenEditor) {
  const { editor, sync, noteId, enableTodoReferences, onWikiLinkClick, onOpenAI } = props;
  const containerRef = useRef<HTMLDivElement>(null);
  const blockSelect = useBlockSelect(props.onBlockSelectModeChange);
  const contextMenu = useContextMenuRequest(editor, containerRef);
  useHost(props, { blockSelect, contextMenu });
  useFloatingTableScrollbar(containerRef);
  useCalmOpening(containerRef);
  // What takeFileDrops answers goes to React as the cleanup, run when another editor comes or the
  // surface goes.
  useEffect(() => (containerRef.current ? takeFileDrops(containerRef.current, editor) : undefined), [editor]);

  return (
    <Box
      sx={{ flex: 1, height: '100%', minWidth: 0, minHeight: 0, display: 'flex', flexDirection: 'column' }}
    >
      <RemoteVersionBanner sync={sync} />
      <Scroller ref={containerRef} data-zezar-scroll-source="true" data-own-file-drop="mixed">
        <EditorContent
          editor={editor}
          onClickCapture={(event) => answerWikiLinkClick(event, editor.view, onWikiLinkClick)}
        />
        <FloatingTools
          {...{ editor, containerRef, noteId, enableTodoReferences, contextMenu, blockSelect }}
          onBlocksMeant={props.onBlocksMeant}
        />
        <div className="wysiwyg-editor-end" aria-hidden onMouseDown={(event) => writeAtEnd(editor, event)} />
      </Scroller>
      <SelectionToolbar editor={editor} onOpenAI={onOpenAI} />
    </Box>
  );
}

/**
 * Made once, outside the component: a new component type on each render would make React mount the
 * text anew.
 */
const Scroller = styled('div')(({ theme }) => editorSx(theme));

function writeAtEnd(editor: Editor, event: MouseEvent): void {
  if (event.button !== 0) return;
  event.preventDefault();
  const { view, state } = editor;
  // Where a table or code closes the note, caretAtEnd answers a gap cursor at doc.content.size,
  // not a place inside that block.
  view.dispatch(state.tr.setSelection(caretAtEnd(state.doc)));
  // With its default prevented the press moves no focus, so the view has to take it here.
  view.focus();
}
