import type { Editor } from '@tiptap/core';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { createEditor, type OpenEditor } from './editor/createEditor';
import { EditorSurface } from './editor/EditorSurface';
import type { WYSIWYGEditorProps } from './editor/editorFace';
import { uploadsOf } from './uploads/Uploads';

export type { WYSIWYGEditorHandle, WYSIWYGEditorProps } from './editor/editorFace';
export {
  ALL_CONTEXT_MENU_ITEMS,
  CONTEXT_MENU_ITEM_LABELS,
  DEFAULT_CONTEXT_MENU_ITEMS,
} from './menus/context/contextMenuConfig';

/** Shows Markdown as it looks, to be written in, and hands it back in the form in which it is stored. */
export default function WYSIWYGEditor(props: WYSIWYGEditorProps) {
  return <EditorOfOneText key={String(props.noteId)} {...props} />;
}

function EditorOfOneText(props: WYSIWYGEditorProps) {
  const { noteId = null, content, enableTodoReferences = true, placeholder = '开始输入...' } = props;
  const [open, setOpen] = useState<OpenEditor>();
  const latestPlaceholder = useRef(placeholder);
  useLayoutEffect(() => {
    latestPlaceholder.current = placeholder;
  }, [placeholder]);
  const create = useEffectEvent(() =>
    createEditor(content ?? '', {
      noteId,
      enableTodoReferences,
      getPlaceholder: () => latestPlaceholder.current,
    }),
  );
  // One that is replaced at once never gets into the state, and listens to the window all the same.
  const created = useRef<OpenEditor[]>([]);
  // The host's own effects come first. They may take in a newer text, and an editor of the older one would write over that.
  const [isPlaced, setIsPlaced] = useState(false);
  useLayoutEffect(() => setIsPlaced(true), []);
  // Before the page is painted: no empty frame comes between two notes.
  useLayoutEffect(() => {
    if (!isPlaced) return;
    const next = create();
    created.current.push(next);
    setOpen(next);
  }, [isPlaced]);
  useEffect(
    () => () => {
      for (const { editor } of created.current.splice(0)) void destroyWhenDone(editor);
    },
    [],
  );

  return open && <EditorSurface {...props} {...open} enableTodoReferences={enableTodoReferences} />;
}

/** Files that are still being stored come into its text. */
async function destroyWhenDone(editor: Editor): Promise<void> {
  await uploadsOf(editor).settle();
  setTimeout(() => editor.destroy()); // Only after the tools have let go of it.
}
