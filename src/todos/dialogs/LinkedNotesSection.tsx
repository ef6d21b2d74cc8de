import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { useMemo } from 'react';
import { inOneLine } from '../../../common/cutText';
import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { followLink } from '../../markdown/links/openLink';
import { useAllNotes } from '../../store/useAllNotes';
import { notifyError } from '../../ui/notify/notify';
import { appLink, extractAppLinkIds, itemRef } from '../../utils/links/itemLinks';
import { Caption } from '../form/Caption';

interface LinkedNotesSectionProps {
  /**
   * Only its two ids are used, to find the notes that link it; its stored description is not read.
   */
  readonly todo: TodoRecord;
  /** As it stands in the form. */
  readonly description: string;
  /** Answers whether the dialog can be left. */
  readonly onBeforeNavigate: () => Promise<boolean>;
}

/** The notes that the todo links, and those that link the todo. */
export function LinkedNotesSection({ todo, description, onBeforeNavigate }: LinkedNotesSectionProps) {
  const { notes, missingRefs } = useLinkedNotes(todo, description);
  // References that lead to no note are enough to keep the section in sight.
  if (notes.length === 0 && missingRefs.length === 0) return null;

  const open = async (note: PageNote) => {
    try {
      // An answer of false leaves everything as it is. A failure of the question or of the opening
      // ends in the same notice.
      if (await onBeforeNavigate()) await followLink(appLink('note', itemRef(note)));
    } catch (error) {
      notifyError(errorMessage(error));
    }
  };
  return (
    <section aria-label="关联笔记">
      <Caption>关联笔记</Caption>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}>
        {notes.map((note) => (
          <Chip
            key={note.id}
            size="small"
            variant="outlined"
            icon={<ZezarNoteIcon />}
            label={inOneLine(note.title ?? '') || '未命名'}
            onClick={() => open(note)}
          />
        ))}
        {missingRefs.map((ref) => (
          <Chip key={ref} size="small" variant="outlined" disabled label="笔记已删除或尚未同步" />
        ))}
      </Box>
    </section>
  );
}

function useLinkedNotes({ id, sync_id }: TodoRecord, description: string) {
  const allNotes = useAllNotes();
  // All notes are searched when they change, not at each key.
  const { byRef, linking } = useMemo(() => {
    // Either mark of deletion excludes a note, so a link to it counts as missing and a link from
    // it is ignored.
    const live = allNotes.filter((note) => !note.is_deleted && !note.deleted_at);
    const linksTodo = ({ content }: PageNote) => {
      const linked = extractAppLinkIds(content, 'todo');
      return linked.has(sync_id) || linked.has(String(id));
    };
    return { byRef: new Map(live.map((note) => [itemRef(note), note])), linking: live.filter(linksTodo) };
  }, [allNotes, id, sync_id]);

  const refs = [...extractAppLinkIds(description, 'note')];
  return {
    notes: [...new Set([...refs.flatMap((ref) => byRef.get(ref) ?? []), ...linking])],
    missingRefs: refs.filter((ref) => !byRef.has(ref)),
  };
}
