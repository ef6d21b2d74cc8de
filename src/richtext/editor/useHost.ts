/*
 * Ties the life of an editor to the component around it. Layout effects mount the sync, hand it
 * the callbacks and then the content; a later effect announces the editor. The handle passes the
 * host's calls on to the editor, the sync, the uploads and the block mode.
 */
import type { Editor } from '@tiptap/core';
import { useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect } from 'react';
import { isImageFile } from '../../markdown/paste/storeEach';
import { findPromotableTasks, promoteAllTaskItems } from '../todos/promoteTasks';
import { readSourceNote } from '../todos/readSourceNote';
import { uploadsOf } from '../uploads/Uploads';
import type { OpenEditor } from './createEditor';
import type { WYSIWYGEditorHandle, WYSIWYGEditorProps } from './editorFace';
import type { BlockSelect } from './useBlockSelect';
import type { ContextMenuState } from './useContextMenuRequest';

/** Connects an editor with the component that shows it: the text in both directions, and the handle. */
export function useHost(
  {
    editor,
    sync,
    noteId,
    content,
    onChange,
    onLateFiles,
    onContentShown,
    onContentIgnored,
    onEditorReady,
    ref,
  }: WYSIWYGEditorProps & OpenEditor,
  { blockSelect, contextMenu }: { readonly blockSelect: BlockSelect; readonly contextMenu: ContextMenuState },
): void {
  // While the page changes, not after it: what takes this editor's place reads the text at once.
  useLayoutEffect(() => sync.mount(), [sync]);
  // Layout effects run in the order written, so the present callbacks are in place before the
  // content of the same render is received.
  useLayoutEffect(() => {
    sync.onChange = onChange;
    sync.onLateFiles = onLateFiles;
    sync.onContentShown = onContentShown;
    sync.onContentIgnored = onContentIgnored;
  }, [sync, onChange, onLateFiles, onContentShown, onContentIgnored]);
  useLayoutEffect(() => sync.receive(content ?? ''), [sync, content]);

  // Calls the latest callback without depending on it. A host that passes a new function with each
  // render would otherwise be told null and the editor again each time.
  const announce = useEffectEvent((ready: Editor | null) => onEditorReady?.(ready));
  useEffect(() => {
    announce(editor);
    return () => announce(null);
  }, [editor]);

  const { toggle, exit } = blockSelect;
  const closeMenu = contextMenu.close;
  useImperativeHandle(
    ref,
    (): WYSIWYGEditorHandle => ({
      // A host can keep the handle longer than the editor lives.
      getEditor: () => (editor.isDestroyed ? null : editor),
      getMarkdown: () => sync.getMarkdown(),
      flushChanges: sync.flush,
      renameLinks: (rename) => sync.renameLinks(rename),
      flushUploads: () => uploadsOf(editor).flushUploads(),
      insertImageFiles: (files, position) => {
        // Not awaited: the caller gets control back before the files are saved. Those that aren't
        // images are left out.
        void uploadsOf(editor).saveFiles([...files].filter(isImageFile), position);
      },
      // The note is read first, so the tasks are looked for in the document as it is after that
      // wait.
      promoteAllTasks: async () => promoteAllTaskItems(editor, await readSourceNote(noteId)),
      countPromotableTasks: () => findPromotableTasks(editor.state.doc).length,
      focus: () => editor.view.focus(),
      toggleBlockSelect: () => {
        closeMenu();
        toggle();
      },
      exitBlockSelect: exit,
    }),
    [editor, sync, noteId, toggle, exit, closeMenu],
  );
}
