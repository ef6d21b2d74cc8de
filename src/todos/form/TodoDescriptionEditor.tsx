/*
 * Puts the lazily loaded text editor into a form, with a bar of tools and a dialog for linking
 * notes. The owner keeps the text as Markdown and hears of edits through onChange. Before it
 * saves, it asks the handle for the text, which waits for uploads and reports what was not yet
 * reported. The tools and the links work on the editor instance, which is there only after
 * onEditorReady.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { Editor } from '@tiptap/core';
import { type KeyboardEvent, memo, type Ref, Suspense, useImperativeHandle, useRef, useState } from 'react';
import { translate } from '../../i18n/translate';
import { findLinkedNote } from '../../markdown/links/findWikiTarget';
import { openNote } from '../../markdown/links/openNote';
import type { WYSIWYGEditorHandle } from '../../richtext/WYSIWYGEditor';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { NotePickerDialog } from '../../ui/notePicker/NotePickerDialog';
import { notifyFailure, notifyInfo } from '../../ui/notify/notify';
import { appearLateSx } from '../../ui/styles/appearLateSx';
import { extractAppLinkIds, type LinkedItem, refSetHasItem } from '../../utils/links/itemLinks';
import { appendNoteLink } from './appendNoteLink';
import { Caption } from './Caption';
import { DescriptionTools } from './DescriptionTools';
import { LazyDescriptionEditor } from './LazyDescriptionEditor';

export interface TodoDescriptionHandle {
  /** Waits until the pictures are stored. */
  getMarkdown(): Promise<string>;
  /** Tells of the last keys now. */
  handOver(): void;
}

interface TodoDescriptionEditorProps {
  /** Markdown. */
  readonly value: string;
  readonly onChange: (markdown: string) => void;
  readonly identity: string;
  readonly ref?: Ref<TodoDescriptionHandle>;
}

/**
 * The nodes in which Tab is left to the editor.
 */
const TAKES_TAB = ['listItem', 'taskItem', 'table', 'codeBlock'];

export const TodoDescriptionEditor = memo(function TodoDescriptionEditor({
  value,
  onChange,
  identity,
  ref,
}: TodoDescriptionEditorProps) {
  // Two ways to the same editor: this handle has the wrapper's methods for Markdown and uploads,
  // while the state below holds the Tiptap instance and renders the tools anew when it arrives.
  const handle = useRef<WYSIWYGEditorHandle>(null);
  const [editor, setEditor] = useState<Editor | null>(null);
  const [areBlocksMeant, setBlocksMeant] = useState(false);
  const [isPicking, setIsPicking] = useState(false);

  const readMarkdown = () => {
    // Until the editor is loaded the given value is the text, so asking early does not yield an
    // empty one.
    const markdown = handle.current?.getEditor() ? handle.current.getMarkdown() : value;
    // Asking the editor cancels the report of the last keys.
    if (markdown !== value) onChange(markdown);
    return markdown;
  };
  // Without a list of dependencies it is renewed at each render, so readMarkdown compares with the
  // present value.
  useImperativeHandle(ref, () => ({
    // The uploads come first, so that the text is read after they are done. When one fails, the
    // text is still reported to the owner, and the error goes on to the caller.
    getMarkdown: async () => {
      try {
        await handle.current?.flushUploads();
      } catch (error) {
        readMarkdown(); // The words are there all the same.
        throw error;
      }
      return readMarkdown();
    },
    handOver: () => handle.current?.flushChanges(),
  }));
  /** In a form it leads to the next field. In lists, tables and code it does what it does in a note. */
  const leaveByTab = (event: KeyboardEvent) => {
    // Caught on the way down, the key never reaches the editor. Its default is not prevented, so
    // the browser moves the focus as in any field.
    if (event.key !== 'Tab' || TAKES_TAB.some((name) => editor?.isActive(name))) return;
    event.stopPropagation();
  };
  const linkNote = (note: LinkedItem) => {
    // The dialog can still be open when the editor is gone.
    if (!editor || editor.isDestroyed) throw new Error('编辑器已关闭');
    // Looks at the text as it is now, so a note that is already linked is not added twice.
    if (!refSetHasItem(note, extractAppLinkIds(readMarkdown(), 'note'))) appendNoteLink(editor, note);
  };

  return (
    <Box sx={{ marginBlock: '6px 4px' }}>
      <Caption>详情</Caption>
      <Box sx={frameSx}>
        <Box onKeyDownCapture={leaveByTab} sx={textSx}>
          <Suspense fallback={<Box sx={loadingSx}>加载编辑器…</Box>}>
            <LazyDescriptionEditor
              ref={handle}
              noteId={`todo-description:${identity}`}
              enableTodoReferences={false}
              content={value}
              placeholder="补充说明，粘贴或拖入图片…"
              onChange={onChange}
              onEditorReady={setEditor}
              onBlocksMeant={setBlocksMeant}
              onWikiLinkClick={openNamedNote}
            />
          </Suspense>
        </Box>
        <DescriptionTools
          editor={editor}
          disabled={areBlocksMeant}
          onPictures={(files) => handle.current?.insertImageFiles(files)}
          onLinkNote={() => setIsPicking(true)}
        />
      </Box>
      {isPicking && (
        <NotePickerDialog
          open
          allowCreate
          title="关联笔记"
          confirmText="关联"
          onSelect={linkNote}
          onClose={() => setIsPicking(false)}
        />
      )}
    </Box>
  );
});

function frameSx({ palette, custom }: Theme): CSSObject {
  return {
    overflow: 'hidden',
    border: `1px solid ${custom.surface.subtleBorder}`,
    borderRadius: '10px',
    backgroundColor: custom.surface.control,
    transition: 'border-color 160ms ease',
    '&:focus-within': { borderColor: palette.primary.main },
  };
}

const textSx = {
  display: 'flex',
  flexDirection: 'column',
  // In a low window it gives way, or the due time would lie below the dialog's edge.
  height: 'clamp(90px, 100vh - 450px - var(--todo-form-top, 0px), 210px)',
  '--zezar-editor-font-size': '14px',
  '--zezar-editor-max-width': 'none',
  '--zezar-editor-end-height': '24px',
  '--zezar-editor-padding': '10px 14px 0',
  // Room for the bar of the table.
  '&:has(.tableWrapper)': { '--zezar-editor-padding': '10px 14px 0 28px' },
} as const;

const loadingSx = { margin: 'auto', fontSize: '13px', color: 'text.secondary', ...appearLateSx } as const;

/** Unlike in a note, one that is missing is not created: its place would be behind this dialog. */
async function openNamedNote(link: string): Promise<void> {
  // A failure to read or open notes ends in a notice here and does not reject the promise.
  try {
    const { note, target } = findLinkedNote(await readAllNotes(), link);
    if (note) await openNote(String(note.id));
    else notifyInfo(translate('common.wikiLinkNotFound', { noteTitle: target }));
  } catch (error) {
    notifyFailure(error, '打开失败');
  }
}
