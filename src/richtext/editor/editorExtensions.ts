import type { AnyExtension } from '@tiptap/core';
import { Table } from '@tiptap/extension-table';
import { Placeholder } from '@tiptap/extensions';
import { aiAssistSelection } from '../../editor/selection/aiAssistSelection';
import { blockTools } from '../blocks/blockTools';
import { typedLines } from '../blocks/typedLines';
import { wholeLists } from '../blocks/wholeLists';
import { calloutDecoration } from '../extensions/calloutDecoration';
import { columnWidths, NoteTableView } from '../extensions/columnWidths';
import { copiedHtml } from '../extensions/copiedHtml';
import { editorTabIndent } from '../extensions/editorTabIndent';
import { exactSteps } from '../extensions/exactSteps';
import { longTexts } from '../extensions/longTexts';
import { editorPaste } from '../paste/handleEditorPaste';
import { schemaExtensions } from '../schema/schemaExtensions';
import { slashQuery } from '../slash/findSlashQuery';
import { todoExtensions } from '../todos/todoExtensions';
import { ownFiles } from '../uploads/ownFiles';
import { viewExtensions } from '../views/viewExtensions';
import { wikiLinkExtensions } from '../wikiLinks/wikiLinkExtensions';
import { caretCommands } from './carets';
import { editorKeys } from './editorKeys';
import { linkClicks } from './linkClicks';
import { sectionFlash } from './sectionFlash';
import { stillPointer } from './stillPointer';
import { wordsBeforeCode } from './wordsBeforeCode';
import { writeBehindBlocks } from './writeBehindBlocks';

export interface ExtensionOptions {
  readonly noteId: number | string | null;
  readonly enableTodoReferences: boolean;
  /**
   * Handed on as a function, which Placeholder calls whenever it draws, so a changed text can show
   * without a new editor. `createEditor` calls it just once, for the `aria-label`.
   */
  readonly getPlaceholder: () => string;
}

/** The nodes and marks of a note, with their views and all that the editor does with them. */
export function editorExtensions({
  noteId,
  enableTodoReferences,
  getPlaceholder,
}: ExtensionOptions): AnyExtension[] {
  // Tiptap sorts extensions by priority, and those of equal priority keep the order in which they
  // arrive. `editorKeys`, with 1100, therefore goes ahead of those with the default of 100
  // although it stands late in this list.
  return schemaExtensions([
    ...viewExtensions(noteId),
    ...wikiLinkExtensions(),
    ...todoExtensions(noteId, enableTodoReferences),
    blockTools,
    calloutDecoration,
    columnWidths,
    copiedHtml,
    editorTabIndent,
    exactSteps,
    editorPaste,
    longTexts,
    ownFiles,
    slashQuery,
    Table.configure({ resizable: true, cellMinWidth: 88, View: NoteTableView }),
    Placeholder.configure({ placeholder: getPlaceholder }),
    aiAssistSelection,
    caretCommands,
    editorKeys,
    linkClicks,
    sectionFlash,
    stillPointer,
    typedLines,
    wholeLists,
    wordsBeforeCode,
    writeBehindBlocks,
  ]);
}
