import Box from '@mui/material/Box';
import { useMemo, useState } from 'react';
import { useStore } from 'zustand';
import type { PageNote } from '../../../common/types/notes/note';
import { RelatedContextPanel } from '../../ai/context/RelatedContextPanel';
import { useTodoCache } from '../../store/todos/useTodoCache';
import { useAllNotes } from '../../store/useAllNotes';
import { useStore as usePageStore } from '../../store/useStore';
import { LinkedTodosPanel } from '../../todos/embed/LinkedTodosPanel';
import { InfoPopover } from '../../ui/InfoPopover';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { keepEvents } from '../../utils/dom/keepEvents';
import { collectNoteTodoRefs } from '../../utils/links/todoScopes';
import { findNoteById } from '../../utils/notes/noteLookup';
import { parseTags } from '../../utils/notes/tags';
import { BacklinksPanel } from '../links/BacklinksPanel';
import { showNote } from '../links/showNote';
import { UnlinkedMentionsPanel } from '../links/UnlinkedMentionsPanel';
import { useReferenceSearch } from '../links/useReferenceSearch';
import type { NoteEditing } from '../note/NoteEditing';
import { NoteTagPopover } from '../tags/NoteTagPopover';
import { countWords } from './countWords';
import { NoteInfoPanel } from './NoteInfoPanel';

interface NoteDetailsPopoverProps {
  readonly editing: NoteEditing;
  readonly note: PageNote;
  readonly anchorEl: HTMLElement;
  readonly onClose: () => void;
}

/** All that is known around a note. It looks through every note, so it is drawn only while it is open. */
export default function NoteDetailsPopover({ anchorEl, ...details }: NoteDetailsPopoverProps) {
  // The height is measured from the anchor's lower edge: with a bottom at 40px, the paper may take
  // the window's height less 64px. That leaves 18px below it after the top margin of 6px.
  return (
    <InfoPopover
      {...keepEvents}
      open
      anchorEl={anchorEl}
      onClose={details.onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      slotProps={{
        paper: {
          role: 'dialog',
          'aria-label': '笔记详情',
          sx: {
            ...scrollbarSx,
            scrollbarGutter: 'auto',
            width: 336,
            maxWidth: 'calc(100vw - 32px)',
            // Its lists come and grow after it is placed.
            maxHeight: `calc(100vh - ${anchorEl.getBoundingClientRect().bottom + 24}px)`,
            marginTop: '6px',
          },
        },
      }}
    >
      <NoteDetails {...details} />
    </InfoPopover>
  );
}

function NoteDetails({ editing, note: shown, onClose }: Omit<NoteDetailsPopoverProps, 'anchorEl'>) {
  // These come from the editor's store and not from the note's record, so the details follow the
  // editor while it is open.
  const { content, tags, noteType, lastSaved } = useStore(editing.store);
  const notes = useAllNotes();
  // The editor's record is not kept fresh while a search leaves the note out.
  const note = findNoteById(notes, shown.id) ?? shown;
  // The content of a whiteboard is a serialized scene, whose characters would be counted as words.
  const text = noteType === 'whiteboard' ? '' : content;
  const wordCount = useMemo(() => countWords(text), [text]);
  // The button that was clicked, to which the tag popover is attached; null means that popover is
  // closed.
  const [tagsAnchor, setTagsAnchor] = useState<HTMLElement | null>(null);

  const { todos, loading, error } = useTodoCache();
  // The editor's content replaces that of the record, so references are collected from the text as
  // the editor holds it.
  const references = useMemo(
    () => collectNoteTodoRefs({ ...note, content }, todos, notes),
    [note, content, todos, notes],
  );
  // One search feeds both the backlinks and the unlinked mentions below, which spares a second
  // pass for the other panel.
  const search = useReferenceSearch(note, notes);
  // The note is shown first and the popover closed after it; the related notes, backlinks and
  // mentions share this path.
  const select = (id: number) => {
    showNote(id);
    onClose();
  };
  const openTodos = (view: 'todo') => {
    usePageStore.getState().setCurrentView(view);
    onClose();
  };

  return (
    <>
      <NoteInfoPanel
        note={note}
        noteType={noteType}
        wordCount={wordCount}
        tags={parseTags(tags)}
        lastSaved={lastSaved}
        onEditTags={setTagsAnchor}
        onClose={onClose}
      />
      {references.hasReferences && (
        <Box sx={{ padding: '10px 16px', borderTop: 1, borderColor: 'divider' }}>
          <LinkedTodosPanel references={references} loading={loading} error={error} />
        </Box>
      )}
      <RelatedContextPanel
        embedded
        forceExpanded
        notes={notes}
        selectedNoteId={note.id}
        excludeTodos={references.tasks}
        onSelectNote={select}
        onOpenTodo={openTodos}
      />
      {note.title && (
        <>
          <BacklinksPanel search={search} onSelect={select} />
          <UnlinkedMentionsPanel search={search} onSelect={select} />
        </>
      )}
      <NoteTagPopover editing={editing} anchorEl={tagsAnchor} onClose={() => setTagsAnchor(null)} />
    </>
  );
}
