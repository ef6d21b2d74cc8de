import { Editor } from '@tiptap/core';
import { NOTICE_ROOM } from '../../ui/notify/noticeRoom';
import { clipboardMarkdown } from '../bridge/clipboardMarkdown';
import { LoadedMarkdown } from '../bridge/LoadedMarkdown';
import { caretNear } from './carets';
import { type ExtensionOptions, editorExtensions } from './editorExtensions';
import { MarkdownSync } from './MarkdownSync';

export interface OpenEditor {
  readonly editor: Editor;
  readonly sync: MarkdownSync;
}

/** The caret isn't left at the very edge of what can be seen. */
const CARET_ROOM = { top: 40, right: 40, bottom: NOTICE_ROOM, left: 40 };

/** An editor that shows a stored text. */
export function createEditor(content: string, options: ExtensionOptions): OpenEditor {
  let loaded: LoadedMarkdown | undefined;
  const load = ({ schema }: Editor) => {
    loaded ??= new LoadedMarkdown(schema, content);
    return loaded;
  };
  const editor: Editor = new Editor({
    extensions: editorExtensions(options),
    // The others would read the formatted text of a web page as Markdown, and take its asterisks out.
    enablePasteRules: ['wikiLink', 'link'],
    editorProps: {
      attributes: {
        class: 'wysiwyg-editor-content',
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': options.getPlaceholder(),
        spellcheck: 'true',
      },
      clipboardTextSerializer: (slice) => clipboardMarkdown(editor, slice),
      scrollMargin: CARET_ROOM,
      scrollThreshold: CARET_ROOM,
    },
    // The earliest moment at which there is a schema. Setting the content later would be a change of the document.
    onBeforeCreate: ({ editor }) => {
      Object.assign(editor.options, { content: load(editor).doc });
    },
  });
  editor.view.dispatch(editor.state.tr.setSelection(caretNear(editor.state.doc, 0)));
  return { editor, sync: new MarkdownSync(editor, load(editor), options.noteId) };
}
