/*
 * Lists the bookmarks of a note, each with a button to delete it, and offers a button that marks a
 * new place. A click on a bookmark jumps to its text, or tells that the text is gone. Marking has
 * to outlast the loss of the selection: it is remembered in a ref when the section is mounted and
 * when the button is pressed, and forgotten once the note itself is used again.
 */
import Box from '@mui/material/Box';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { PlusIcon } from '../../icons/controlIcons';
import { TrashIcon } from '../../icons/trashIcons';
import { BookmarkIcon } from '../../icons/widgetIcons';
import { type NoteBookmark, useBookmarkStore } from '../../store/useBookmarkStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { notifyInfo } from '../../ui/notify/notify';
import { readCurrentPlace, readSelectedPlace } from './currentPlace';
import type { BookmarkDraft } from './excerpts';
import { jumpToBookmark } from './jumps';
import { Hint, Row, Section, TwoLines } from './listParts';

interface NoteProps {
  readonly noteId: number | null;
  readonly getContainer: () => HTMLElement;
}

interface BookmarkSectionProps extends NoteProps {
  readonly bookmarks: readonly NoteBookmark[];
  readonly canAdd: boolean;
}

export function BookmarkSection({ bookmarks, canAdd, ...note }: BookmarkSectionProps) {
  const { noteId, getContainer } = note;
  const removeBookmark = useBookmarkStore((state) => state.removeBookmark);
  // The key mounts a new button for each note, so that a selection remembered in one note can't
  // become a bookmark of another.
  return (
    <Section caption={`书签（${bookmarks.length}）`} buttons={canAdd && <AddButton key={noteId} {...note} />}>
      {bookmarks.length === 0 && <Hint>滚动到想标记的位置，点「+」标记</Hint>}
      {bookmarks.map(({ id, label, anchorText }) => (
        <Box key={id} sx={bookmarkSx}>
          <Row type="button" onClick={() => jumpToBookmark(getContainer(), anchorText) || tellGone()}>
            <BookmarkIcon color="primary" sx={{ fontSize: '14px', marginTop: '2px' }} />
            <TwoLines>{label}</TwoLines>
          </Row>
          <CompactIconButton
            size="sm"
            tone="danger"
            title="删除书签"
            onClick={() => noteId !== null && removeBookmark(noteId, id)}
          >
            <TrashIcon />
          </CompactIconButton>
        </Box>
      ))}
    </Section>
  );
}

function tellGone(): void {
  notifyInfo('找不到这个书签标记的文字，它可能已经改过。可以删掉书签，在新的位置重新标记');
}

function AddButton({ noteId, getContainer }: NoteProps) {
  const selected = useLastSelected(getContainer);
  const add = () => {
    const container = getContainer();
    // What was remembered goes first, then what is selected now, and only without either the place
    // that is in view.
    const place = selected.current ?? readSelectedPlace(container) ?? readCurrentPlace(container);
    // Used up, so that a second click doesn't mark the same selection again.
    selected.current = null;
    if (place) useBookmarkStore.getState().addBookmark(noteId, place);
  };
  return (
    <CompactIconButton
      size="sm"
      title="标记当前位置（有选中文字时标记选中处）"
      onMouseDown={() => {
        // The press comes before the button takes the focus, when the selection can still be read.
        // If nothing is selected any more, the remembered one stays.
        selected.current = readSelectedPlace(getContainer()) ?? selected.current;
      }}
      onClick={add}
    >
      <PlusIcon />
    </CompactIconButton>
  );
}

/** What takes the focus also takes the selection of a preview: the panel's field when it opens, and the button. */
function useLastSelected(getContainer: NoteProps['getContainer']): RefObject<BookmarkDraft | null> {
  // The initialiser of a state runs only at mounting; an argument of `useRef` would read the
  // selection at each drawing.
  const [atOpening] = useState(() => readSelectedPlace(getContainer()));
  const selected = useRef(atOpening);
  useEffect(() => {
    const forget = ({ target }: Event) => {
      if (target instanceof Node && getContainer().contains(target)) selected.current = null;
    };
    // Listening in the capture phase hears the event even if the editor stops it on its way up.
    // Removing needs the same flag.
    for (const event of USES) document.addEventListener(event, forget, true);
    return () => {
      for (const event of USES) document.removeEventListener(event, forget, true);
    };
  }, [getContainer]);
  return selected;
}

/** Of the note, after which nothing or something else is selected there. */
const USES = ['pointerdown', 'keydown'] as const;

/**
 * The padding keeps a long label clear of the delete button. That button hides only where there is
 * a pointer that can hover, and shows itself when the keyboard reaches it.
 */
const bookmarkSx = {
  position: 'relative',
  '& > :first-of-type': { display: 'flex', gap: '8px', paddingRight: '30px' },
  '& .MuiIconButton-root': { position: 'absolute', top: '3px', right: '4px' },
  '@media (hover: hover)': { '&:not(:hover) .MuiIconButton-root:not(:focus-visible)': { opacity: 0 } },
} as const;
