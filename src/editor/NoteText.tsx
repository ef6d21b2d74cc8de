/*
 * Joins the toolbar, one of two editors and the word count for a Markdown note. In source mode the
 * toolbar and MarkdownPanes work on the same SourceText; otherwise RichTextPane reports its editor
 * and its block selection through callbacks, which are held as state here and passed on to the
 * toolbar. Recording gets both the source and the rich-text editor, so that it can follow
 * whichever is in use.
 */
import type { Editor } from '@tiptap/core';
import { type RefObject, useCallback, useContext, useState } from 'react';
import type { PageNote } from '../../common/types/notes/note';
import type { WYSIWYGEditorHandle } from '../richtext/editor/editorFace';
import { LateTranscripts, type Transcript } from '../richtext/views/media/lateTranscripts';
import { StandaloneContext } from '../store/standaloneContext';
import { useStore } from '../store/useStore';
import { WordCount } from './details/WordCount';
import type { NoteEditing } from './note/NoteEditing';
import { RichTextPane } from './RichTextPane';
import type { OpenAi } from './selection/SelectionToolbar';
import { MarkdownPanes, type MarkdownView } from './source/MarkdownPanes';
import { SourceText } from './source/SourceText';
import { showNotesWithTag } from './tags/showNotesWithTag';
import { NoteEditorToolbar } from './toolbar/NoteEditorToolbar';
import type { NoteVoice } from './voice/NoteVoice';
import { useVoiceAtCaret } from './voice/useNoteVoice';

interface NoteTextProps {
  readonly editing: NoteEditing;
  readonly note: PageNote;
  /** Empty while the source is shown. */
  readonly richText: RefObject<WYSIWYGEditorHandle | null>;
  readonly voice: NoteVoice;
  readonly showsToolbar: boolean;
  /** Of the source. It outlives a whiteboard that is shown in between. */
  readonly view: MarkdownView;
  readonly onViewChange: (view: MarkdownView) => void;
  readonly onWikiLinkClick: (link: string) => void;
  readonly onOpenAI?: OpenAi;
}

/** The text of a Markdown note below its toolbar, in the editor that the user has chosen. */
export function NoteText({
  editing,
  note,
  richText,
  voice,
  showsToolbar,
  view,
  onViewChange,
  ...handlers
}: NoteTextProps) {
  const standalone = useContext(StandaloneContext);
  const modeInMain = useStore((state) => state.editorMode);
  // A standalone window's own mode wins; the store's mode counts only where there is no such
  // context or it names none.
  const editorMode = standalone?.editorMode ?? modeInMain;
  const isSource = editorMode === 'markdown';

  // The initializer runs once, so one SourceText serves for as long as this component is mounted.
  // It stays bound to the first `editing`, which therefore has to remain the same object.
  const [source] = useState(() => new SourceText(editing));
  const [editor, setEditor] = useState<Editor | null>(null);
  // Two separate reports: this one only shows whether block selection is switched on, while
  // `areBlocksMeant` is what disables the tools.
  const [isBlockSelect, setIsBlockSelect] = useState(false);
  const [areBlocksMeant, setBlocksMeant] = useState(false);
  // This is a context value, so a new function at each render would render all its consumers
  // again. It carries the id of the note it was made for, and is made anew when that changes.
  const writeLate = useCallback(
    (transcript: Transcript) => voice.writeLate(note.id, transcript),
    [voice, note.id],
  );
  // In source mode the rich-text editor is withheld, whatever the state above still holds.
  useVoiceAtCaret(voice, source, isSource ? null : editor);

  // The view props are spread in only for the source, since spreading false adds nothing; the
  // rich-text toolbar gets no view switch. Both editors receive the link and AI callbacks through
  // `handlers`. Tags get no click handler in a standalone window.
  return (
    <>
      <NoteEditorToolbar
        key={String(showsToolbar)} // It measures itself when it comes.
        hidden={!showsToolbar}
        editorMode={isSource ? 'markdown' : 'wysiwyg'}
        onInsert={source.insertMarkdown}
        onBlockFormat={source.toggleLinePrefix}
        onClearFormat={source.clearFormat}
        // The tools work at the caret, and not on chosen blocks.
        disabled={isSource ? view === 'preview' : areBlocksMeant}
        {...(isSource && { viewMode: view, onViewModeChange: onViewChange })}
        sourceNote={note}
        editor={editor}
        findRecordingTarget={voice.findTarget}
        blockSelectActive={isBlockSelect}
        onToggleBlockSelect={() => richText.current?.toggleBlockSelect()}
      />
      {isSource ? (
        <MarkdownPanes
          {...handlers}
          editing={editing}
          source={source}
          view={view}
          onTagClick={standalone ? undefined : showNotesWithTag}
        />
      ) : (
        <LateTranscripts value={writeLate}>
          <RichTextPane
            {...handlers}
            editing={editing}
            handle={richText}
            onEditorReady={setEditor}
            onBlockSelectModeChange={setIsBlockSelect}
            onBlocksMeant={setBlocksMeant}
          />
        </LateTranscripts>
      )}
      <WordCount editing={editing} />
    </>
  );
}
