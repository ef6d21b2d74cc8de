/*
 * Builds the menu of one note and carries out what is chosen. listEntries describes the entries as
 * data, in groups; the component draws them with a divider between groups, and choose runs an
 * entry and settles when the menu closes.
 */
import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import MenuItem from '@mui/material/MenuItem';
import type { ReactElement } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { openInWindow } from '../../editor/note/openInWindow';
import { translate } from '../../i18n/translate';
import { ZezarPinIcon, ZezarTodoIcon } from '../../icons/appIcons';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { CopyIcon, MultiSelectIcon } from '../../icons/listIcons';
import { TrashIcon } from '../../icons/trashIcons';
import { AnchoredMenu } from '../../ui/menus/AnchoredMenu';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { createLinkedTodo, duplicate, moveToTrash, togglePin } from './noteActions';

interface NoteMenuProps {
  /** Stays while the menu fades out. */
  readonly note: PageNote;
  /** None while the menu is closed. */
  readonly anchor: HTMLElement | null;
  readonly onClose: () => void;
  /** All that pass the search and the filters. */
  readonly shownNotes: readonly PageNote[];
  /** Missing while the mode is on. */
  readonly onMultiSelect?: () => void;
}

interface Entry {
  readonly label: string;
  readonly icon: ReactElement;
  /**
   * Without it the entry is drawn but disabled. It may return a promise, which is waited for.
   */
  readonly run?: () => unknown;
  /** The menu closes only when `run` answers true, so that one can try again. */
  readonly canFail?: boolean;
}

/** What can be done with a note of the list. */
export function NoteMenu({ note, anchor, onClose, shownNotes, onMultiSelect }: NoteMenuProps) {
  // An entry that can't fail closes the menu before it runs, so a slow action doesn't keep it
  // open. One with canFail runs first.
  const choose = async ({ run, canFail }: Entry) => {
    if (!canFail) onClose();
    const isDone = await run?.();
    // A false or missing result leaves the menu open, and so does an error, which ends the
    // function a line earlier.
    if (canFail && isDone) onClose();
  };
  const groups = listEntries(note, shownNotes, onMultiSelect);

  // The labels serve as keys, so no two entries may read the same. For the first group at > 0 is
  // false, which draws nothing, so there is no divider at the top.
  return (
    <AnchoredMenu anchor={anchor && { el: anchor }} onClose={onClose}>
      {groups.flatMap((entries, at) => [
        at > 0 && <Divider key={`before ${entries[0]?.label}`} />,
        ...entries.map((entry) => (
          <MenuItem key={entry.label} disabled={!entry.run} onClick={onFirstClick(() => choose(entry))}>
            <ListItemIcon sx={{ color: 'text.secondary' }}>{entry.icon}</ListItemIcon>
            {entry.label}
          </MenuItem>
        )),
      ])}
    </AnchoredMenu>
  );
}

/**
 * The first entry loses its run when onMultiSelect is missing, and so stays in the menu as
 * disabled. The pin entry offers the opposite of the note's state, and its icon is faint when the
 * note is pinned already.
 */
function listEntries(
  note: PageNote,
  shownNotes: readonly PageNote[],
  onMultiSelect: (() => void) | undefined,
): readonly (readonly Entry[])[] {
  return [
    [
      {
        label: translate('common.enterMultiSelect'),
        icon: <MultiSelectIcon fontSize="small" />,
        run: onMultiSelect,
      },
    ],
    [
      {
        label: translate(note.is_pinned ? 'notes.unpinNote' : 'notes.pinNote'),
        icon: <ZezarPinIcon fontSize="small" sx={{ opacity: note.is_pinned ? 0.45 : 1 }} />,
        run: () => togglePin(note),
      },
      {
        label: translate('notes.openInNewWindow'),
        icon: <OpenWindowIcon fontSize="small" />,
        run: () => openInWindow(note),
      },
      {
        label: translate('notes.convertToTodo'),
        icon: <ZezarTodoIcon fontSize="small" />,
        run: () => createLinkedTodo(note),
      },
      {
        label: translate('notes.duplicateNote'),
        icon: <CopyIcon fontSize="small" />,
        // The result is handed back to choose, which closes the menu only if it is true.
        run: () => duplicate(note),
        canFail: true,
      },
    ],
    [
      {
        label: translate('notes.deleteNote'),
        icon: <TrashIcon fontSize="small" />,
        // The shown notes go along so that the next note to open is taken from the list as it
        // stands, not from those that a filter hides.
        run: () => moveToTrash(note, shownNotes),
      },
    ],
  ];
}
