import { useStore } from 'zustand';
import { translate } from '../../i18n/translate';
import { TagPopover, type TagPopoverProps } from '../../ui/tags/TagPopover';
import type { NoteEditing } from '../note/NoteEditing';

interface NoteTagPopoverProps extends Pick<TagPopoverProps, 'anchorEl' | 'onClose'> {
  readonly editing: NoteEditing;
}

/** Changes the tags of the note that is being edited. */
export function NoteTagPopover({ editing, anchorEl, onClose }: NoteTagPopoverProps) {
  const noteId = useStore(editing.store, (state) => state.noteId);
  const tags = useStore(editing.store, (state) => state.tags);
  // While it is closed, typing in the note is none of its business.
  const content = useStore(editing.store, (state) => (anchorEl ? state.content : ''));
  /** The way back from an empty field is still offered when the user has gone on to another note. */
  const change = (changed: string) => {
    if (noteId === editing.store.getState().noteId) editing.edit({ tags: changed });
    else if (noteId !== null) void editing.notes.updateNote(noteId, { tags: changed });
  };
  return (
    <TagPopover
      anchorEl={anchorEl}
      onClose={onClose}
      value={tags}
      onChange={change}
      placeholder={translate('common.tagsPlaceholder')}
      noteContent={content}
      noteId={noteId ?? undefined}
    />
  );
}
