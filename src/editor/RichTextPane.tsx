/*
 * Connects the rich-text editor with the note in the editing store. Id and content flow from the
 * store into the editor, and its changes go back through `editNote`. In the other direction
 * `followTyping` is given functions that reach the mounted editor through its handle. Once the
 * editor is ready, `welcome` sees to the writing place first and then tells the parent.
 */
import Box from '@mui/material/Box';
import type { ChainedCommands, Editor } from '@tiptap/core';
import { type RefObject, Suspense, useLayoutEffect } from 'react';
import { useStore } from 'zustand';
import { translate } from '../i18n/translate';
import type { WYSIWYGEditorHandle, WYSIWYGEditorProps } from '../richtext/editor/editorFace';
import { lazily } from '../utils/lazily';
import { welcomeWriter } from './note/earlyNoteWords';
import { isBrandNew } from './note/editorState';
import type { NoteEditing } from './note/NoteEditing';
import { resumeWriting } from './note/writingPlace';

/**
 * Exported so that NoteEditor can start loading the chunk before a note is opened.
 */
export const LazyWYSIWYGEditor = lazily(() => import('../richtext/WYSIWYGEditor'), 'default');

interface RichTextPaneProps
  extends Pick<
    WYSIWYGEditorProps,
    'onEditorReady' | 'onBlockSelectModeChange' | 'onBlocksMeant' | 'onWikiLinkClick' | 'onOpenAI'
  > {
  readonly editing: NoteEditing;
  readonly handle: RefObject<WYSIWYGEditorHandle | null>;
}

/** The shown note in the rich-text editor. */
export function RichTextPane({ editing, handle, onEditorReady, ...handlers }: RichTextPaneProps) {
  const noteId = useStore(editing.store, (state) => state.noteId);
  const content = useStore(editing.store, (state) => state.content);
  // Registers in the same commit that shows the note, before the browser paints. The functions
  // look at `handle.current` when they are called, so an editor that arrives later through
  // Suspense is still found; until then they do nothing or answer undefined. What `followTyping`
  // returns is the cleanup, which runs when the note changes.
  useLayoutEffect(() => {
    if (noteId === null) return;
    return editing.followTyping({
      noteId,
      handOver: () => handle.current?.flushChanges(),
      renameLinks: (rename) => handle.current?.renameLinks(rename),
      readText: () => handle.current?.getMarkdown(),
    });
  }, [editing, handle, noteId]);
  if (noteId === null) return <Box sx={{ flex: 1 }} />;

  // Also called with null, which is only passed on. Where the focus is gets read first, before
  // anything below can move it; if an input has it, `focus` leaves it there.
  const welcome = (editor: Editor | null) => {
    // The first time the editor comes late, and the user may be writing the title by then.
    const isWriting = document.activeElement?.matches('input');
    if (editor) {
      const place = { field: editor.view.dom, write: (words: string) => writeLines(editor, words) };
      if (!isBrandNew(editing.store.getState())) resumeWriting(noteId, place);
      else welcomeWriter(noteId, { ...place, focus: () => isWriting || editor.view.focus() });
    }
    onEditorReady?.(editor);
  };
  return (
    <Suspense fallback={<Box sx={{ flex: 1 }} />}>
      <LazyWYSIWYGEditor
        {...handlers}
        ref={handle}
        noteId={noteId}
        content={content}
        placeholder={translate('common.startWriting')}
        onChange={(markdown) => editing.editNote(noteId, { content: markdown }, false)}
        onLateFiles={(from, to) => editing.writeLeftNote(noteId, from, to)}
        onContentShown={(markdown) => editing.noteShown(markdown)}
        onContentIgnored={editing.ignoreOffered}
        onEditorReady={welcome}
      />
    </Suspense>
  );
}

/** As the Enter key makes it in a code, in a list and elsewhere. */
const newLine: Parameters<ChainedCommands['first']>[0] = ({ commands }) => [
  () => commands.newlineInCode(),
  () => commands.splitListItem('taskItem'),
  () => commands.splitListItem('listItem'),
  () => commands.splitBlock(),
];

/**
 * Builds one chain and runs it once, so all lines arrive in a single transaction. For 'a\n\nb' it
 * inserts a, breaks twice and inserts b: the empty middle line gets only its break, because
 * ProseMirror allows no empty text node. Lines go in as text nodes, since a plain string would be
 * parsed as HTML.
 */
function writeLines(editor: Editor, text: string): void {
  const typing = editor.chain();
  for (const [index, line] of text.split('\n').entries()) {
    // Tries the ways of `newLine` in order and stops at the first that succeeds, so a plain split
    // comes last.
    if (index > 0) typing.first(newLine);
    if (line !== '') typing.insertContent({ type: 'text', text: line });
  }
  typing.run();
}
