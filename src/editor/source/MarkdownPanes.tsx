/*
 * Lays out the Markdown source and its preview according to the chosen view. Both panes work on
 * the same `editing`: the source writes the note's content into its store, and the preview reads
 * it from there, so neither knows of the other. The id of the note is the key of both, so another
 * note gets fresh panes instead of reusing the old ones.
 */
import Box from '@mui/material/Box';
import { Suspense, useRef } from 'react';
import { useStore } from 'zustand';
import { LazyMarkdownPreview } from '../../markdown/preview/LazyMarkdownPreview';
import type { NoteEditing } from '../note/NoteEditing';
import { type OpenAi, SelectionToolbar } from '../selection/SelectionToolbar';
import { MarkdownSourceArea } from './MarkdownSourceArea';
import type { SourceText } from './SourceText';

export type MarkdownView = 'edit' | 'split' | 'preview';

interface MarkdownPanesProps {
  readonly editing: NoteEditing;
  readonly source: SourceText;
  readonly view: MarkdownView;
  readonly onWikiLinkClick: (link: string) => void;
  readonly onTagClick?: (tag: string) => void;
  readonly onOpenAI?: OpenAi;
}

/** The source of a note, what it looks like, or both side by side. */
export function MarkdownPanes({
  editing,
  source,
  view,
  onWikiLinkClick,
  onTagClick,
  onOpenAI,
}: MarkdownPanesProps) {
  // The toolbar gets this box rather than the text area itself, and looks up the `textarea` inside
  // it.
  const sourcePane = useRef<HTMLDivElement>(null);
  // Selects the id alone, so a change of the content does not draw this component again.
  const noteId = useStore(editing.store, (state) => state.noteId);
  // In `split` both conditions below hold. The other two views each leave one pane out, which also
  // unmounts it.
  return (
    <Box sx={{ flex: 1, minHeight: 0, display: 'flex' }}>
      {view !== 'preview' && (
        // Undo must not bring back the text of another note.
        <Box key={noteId} ref={sourcePane} sx={{ flex: 1, minWidth: 0, display: 'flex' }}>
          <MarkdownSourceArea editing={editing} source={source} />
          <SelectionToolbar textareaRef={sourcePane} onInsert={source.insertMarkdown} onOpenAI={onOpenAI} />
        </Box>
      )}
      {view !== 'edit' && (
        <Box
          sx={{
            flex: 1,
            minWidth: 0,
            ...(view === 'split' && { borderLeft: '1px solid', borderColor: 'divider' }),
          }}
        >
          <Suspense>
            <Preview
              key={noteId}
              editing={editing}
              onWikiLinkClick={onWikiLinkClick}
              onTagClick={onTagClick}
            />
          </Suspense>
        </Box>
      )}
    </Box>
  );
}

/** Apart from the source, which stands still while the preview is drawn anew. */
function Preview({
  editing,
  ...handlers
}: Pick<MarkdownPanesProps, 'editing' | 'onWikiLinkClick' | 'onTagClick'>) {
  const content = useStore(editing.store, (state) => state.content);
  return <LazyMarkdownPreview content={content} {...handlers} sx={{ height: '100%' }} />;
}
