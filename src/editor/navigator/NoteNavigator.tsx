/*
 * Holds together the floating panel: its place, the typed text, the search and the lists. The
 * field reports what is typed; trimmed, it becomes the query, which goes both to the search and to
 * the lists. The search reads the editor through `getContainer` and publishes its matches in a
 * store, from which the lists draw them and the field's keys take the current position. Closing
 * empties the field, while the component itself may stay mounted.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { GripIcon } from '../../icons/commandIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { FloatingPanel } from '../../ui/floatingPanel/FloatingPanel';
import { callPanel } from '../../ui/floatingPanel/usePanelKeyboard';
import { NavigatorField } from './NavigatorField';
import { NavigatorIcon } from './NavigatorIcon';
import { NavigatorLists } from './NavigatorLists';
import { NoteSearch } from './search/NoteSearch';
import { useFindKey } from './search/useFindKey';
import { findContainer } from './surface';
import {
  NAVIGATOR_BOTTOM_MARGIN,
  NAVIGATOR_RIGHT_MARGIN,
  NAVIGATOR_WIDTH,
  useNavigatorPlace,
} from './useNavigatorPlace';

export interface NoteNavigatorProps {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly portalContainer?: Element | null;
  readonly noteId: number | null;
  readonly noteContent: string;
  /** What holds the editor. Without it the editor is looked for in the page. */
  readonly noteContainerRef?: RefObject<HTMLElement | null>;
  readonly positionPersistKey?: string;
}

const TITLE = '笔记导航/书签';

/** A floating panel that leads to the headings of a note, to a text in it and to its bookmarks. */
export function NoteNavigator({
  open,
  onClose,
  portalContainer,
  noteId,
  noteContent,
  noteContainerRef,
  positionPersistKey = 'zezar.noteNavigator.position',
}: NoteNavigatorProps) {
  const { position, attachPanel, dragging, handleDragStart } = useNavigatorPlace(open, positionPersistKey);
  // The container is looked up at each call, not at drawing. The function must stay the same
  // between drawings, since a new one would start a new search.
  const getContainer = useCallback(() => findContainer(noteContainerRef?.current), [noteContainerRef]);
  const [typed, setTyped] = useState('');
  // Setting state while drawing makes React draw again at once, so the next opening starts with an
  // empty field. The second condition ends the repetition.
  if (!open && typed !== '') setTyped('');
  const query = typed.trim();
  const field = useRef<HTMLInputElement>(null);
  // Selecting the old text lets the next letter replace it.
  useFindKey(open, () => {
    callPanel('noteNavigator');
    field.current?.focus();
    field.current?.select();
  });
  const search = useNoteSearch(getContainer, query, noteId, noteContent);

  // The step may lead past either end of the matches, to -1 or to their number; `goTo` then goes
  // round. The sizes subtract each margin twice, to leave the same gap on the opposite side.
  return (
    <FloatingPanel
      ref={attachPanel}
      open={open}
      layer="aiPanel"
      material="frosted"
      ariaLabel={TITLE}
      portalContainer={portalContainer}
      keyboard={{ name: 'noteNavigator', field, goOn: () => search.enter() }}
      position={position}
      width={NAVIGATOR_WIDTH}
      maxWidth={`calc(100vw - ${2 * NAVIGATOR_RIGHT_MARGIN}px)`}
      maxHeight={`min(560px, 100vh - ${2 * NAVIGATOR_BOTTOM_MARGIN}px)`}
      sx={{ display: 'flex', flexDirection: 'column' }}
    >
      <Box onMouseDown={handleDragStart} sx={[headerSx, { cursor: dragging ? 'grabbing' : 'grab' }]}>
        <GripIcon sx={{ fontSize: '16px', color: 'text.disabled' }} />
        <NavigatorIcon color="primary" sx={{ fontSize: '17px' }} />
        <Typography sx={{ flex: 1, fontSize: '13.5px', fontWeight: 600 }}>{TITLE}</Typography>
        <CompactIconButton title="关闭" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <NavigatorField
        ref={field}
        value={typed}
        onChange={setTyped}
        onStep={(step) => search.goTo(search.store.getState().current + step)}
        onClose={onClose}
      />
      <NavigatorLists {...{ noteId, noteContent, query, search, getContainer }} />
    </FloatingPanel>
  );
}

function useNoteSearch(
  getContainer: () => HTMLElement,
  query: string,
  noteId: number | null,
  content: string,
) {
  // Each note is searched from its beginning.
  const { search } = useMemo(
    () => ({ noteId, search: new NoteSearch(getContainer) }),
    [getContainer, noteId],
  );
  // A new search gets the current query here too, so the text stays in force when the note
  // changes.
  useEffect(() => search.search(query), [search, query]);
  // Apart from the effect above, so that it runs only when the search is replaced or the panel is
  // unmounted, not at each letter. The empty query ends the old search.
  useEffect(() => () => search.search(''), [search]);
  // A text area doesn't tell when its text is replaced.
  useEffect(() => search.catchUpSoon(), [search, content]);
  return search;
}

/**
 * Dragging the header must not select its title.
 */
const headerSx = {
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  padding: '8px 8px 8px 10px',
  userSelect: 'none',
} as const;
