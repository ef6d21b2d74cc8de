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
  return (
    <TagPopover
      anchorEl={anchorEl}
      onClose={onClose}
      value={tags}
      onChange={(changed) => editing.edit({ tags: changed })}
      placeholder={translate('common.tagsPlaceholder')}
      noteContent={content}
      noteId={noteId ?? undefined}
    />
  );
}
