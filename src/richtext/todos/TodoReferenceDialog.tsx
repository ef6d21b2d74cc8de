import type { Editor, EditorEvents } from '@tiptap/core';
import { Suspense, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { LazyInsertTodoDialog } from '../../editor/todos/LazyInsertTodoDialog';
import { isOnlyWords, readSelectedText } from '../../editor/toolbar/applyFormatAction';
import {
  buildTodoEmbed,
  type TodoEmbedChoice,
  type TodoReferenceKind,
} from '../../markdown/dialect/todoEmbed';
import { catchWords } from '../../ui/latePanel/EarlyWords';
import { typeInPanel } from '../../ui/latePanel/typeInPanel';
import type { LinkedItem } from '../../utils/links/itemLinks';
import { InsertionPlace } from '../uploads/InsertionPlace';
import { readSourceNote } from './readSourceNote';

interface Request {
  readonly kind: TodoReferenceKind;
  readonly text: string;
  readonly place: InsertionPlace;
  readonly sourceNote: LinkedItem | null;
}

interface TodoReferenceDialogProps {
  readonly editor: Editor;
  readonly noteId?: number | string | null;
}

/** Answers the command `requestTodoReference`. A todo that says what was selected then takes its place. */
export function TodoReferenceDialog({ editor, noteId }: TodoReferenceDialogProps) {
  const [request, setRequest] = useState<Request>();
  useEffect(() => {
    const answer = ({ kind }: EditorEvents['todo-reference-request']) => {
      const text = readSelectedText(editor);
      const place = new InsertionPlace(editor);
      // With more than plain words selected, the choice goes behind the selection and doesn't
      // replace it.
      if (!isOnlyWords(editor)) place.goBehind();
      void catchWords(async (words) => {
        // Text and place are read before this wait, during which the selection could change.
        setRequest({ kind, text, place, sourceNote: await readSourceNote(noteId) });
        await typeInPanel(words);
      });
    };
    editor.on('todo-reference-request', answer);
    return () => void editor.off('todo-reference-request', answer);
  }, [editor, noteId]);
  if (!request) return null;

  const close = () => {
    request.place.release();
    // A closing dialog gives the focus back, and the browser the old caret with it.
    flushSync(() => setRequest(undefined));
    // The editor may have been closed while the dialog was open.
    if (editor.isDestroyed) return;
    editor.view.focus();
    editor.commands.scrollIntoView();
  };
  return (
    <Suspense>
      <LazyInsertTodoDialog
        open
        initialKind={request.kind}
        initialText={request.text}
        sourceNote={request.sourceNote}
        onSelect={(choice) => insert(editor, request, choice)}
        onClose={close}
      />
    </Suspense>
  );
}

function insert(editor: Editor, { place, text }: Request, choice: TodoEmbedChoice): void {
  if (editor.isDestroyed) throw new Error('编辑器已关闭');
  const isSaid = !('kind' in choice) && text.trim() !== '' && choice.content.includes(text.trim());
  if (!isSaid) place.goBehind();
  const { doc } = editor.state;
  const { type, attrs, content } = buildTodoEmbed(choice);
  // One goes on below a todo, and not in it.
  place.insert([{ type, attrs, content }, ...('kind' in choice ? [] : [{ type: 'paragraph' }])]);
  // ProseMirror documents are immutable, so the same object means that nothing was inserted. The
  // error tells the dialog's callback so.
  if (editor.state.doc === doc) throw new Error('当前位置无法插入待办');
}
