import type { Editor } from '@tiptap/core';
import type { Ref } from 'react';
import type { LinkRename } from '../../../common/markdown/renameLinks';
import type { OpenAi } from '../../editor/selection/SelectionToolbar';

export interface WYSIWYGEditorProps {
  /** Another one starts a new editor, with nothing of its own to undo. */
  readonly noteId?: number | string | null;
  /** Markdown as it is stored. */
  readonly content?: string | null;
  /** A moment after an edit. An edit is told to the function that was given when it was made. */
  readonly onChange?: (markdown: string) => void;
  /** For files that were still being stored when the editor went away: the text without them, and with them. */
  readonly onLateFiles?: (from: string, to: string) => void;
  /** For another `content` than the first, as soon as it is shown. While the user writes, it waits for a yes. */
  readonly onContentShown?: (content: string) => void;
  /** The user has said no to it. */
  readonly onContentIgnored?: () => void;
  /** With null when the editor goes away. */
  readonly onEditorReady?: (editor: Editor | null) => void;
  readonly onBlockSelectModeChange?: (isActive: boolean) => void;
  /** Whether the user has chosen blocks in that mode, and not gone on in the text since. */
  readonly onBlocksMeant?: (areMeant: boolean) => void;
  /** Gets what stands between the brackets. */
  readonly onWikiLinkClick?: (link: string) => void;
  readonly onOpenAI?: OpenAi;
  /** Whether tasks can be linked to todos. */
  readonly enableTodoReferences?: boolean;
  readonly placeholder?: string;
  readonly ref?: Ref<WYSIWYGEditorHandle>;
}

export interface WYSIWYGEditorHandle {
  getEditor(): Editor | null;
  /** The text as it is now. Edits that still wait for `onChange` are in it, and aren't told any more. */
  getMarkdown(): string;
  /** Tells `onChange` at once of the edits that still wait. */
  flushChanges(): void;
  /** Lets the links of an edited text follow a new title, as an edit. One that is only read gets them as `content`. */
  renameLinks(rename: LinkRename): void;
  /** Waits for the files that are being stored. Rejects once when a picture couldn't be. */
  flushUploads(): Promise<void>;
  /** Files that aren't pictures are left out. */
  insertImageFiles(files: Iterable<File>, position?: number): void;
  /** Links every open task that has no todo to a new one. Answers how many. */
  promoteAllTasks(): Promise<number>;
  countPromotableTasks(): number;
  focus(): void;
  toggleBlockSelect(): void;
  exitBlockSelect(): void;
}
