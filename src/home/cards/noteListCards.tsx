/*
 * Lists recent, clipped and pinned notes on cards of the same build. Each card gives a selector to
 * useSelection, which applies it to the notes in the store, and passes the result to HomeNoteRows
 * with a text for the empty case.
 */
import { useMemo } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { ZezarPinIcon } from '../../icons/appIcons';
import { ClockIcon } from '../../icons/controlIcons';
import { BookmarkIcon } from '../../icons/widgetIcons';
import { useStore } from '../../store/useStore';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { HomeNoteRows } from '../card/HomeNoteRow';
import { clipSiteLabel, timeAgo } from '../data/noteFacts';
import { pinnedNotes, recentClips, recentNotes } from '../data/noteSelections';

/**
 * The age is that of the last update, or of the creation where no update is recorded.
 */
export function RecentNotesCard({ onOpen }: OpensTarget) {
  return (
    <HomeCard icon={ClockIcon} title="最近笔记" onOpen={onOpen}>
      <HomeNoteRows
        notes={useSelection(recentNotes)}
        metaOf={(note) => timeAgo(note.updated_at || note.created_at)}
        emptyText="还没有笔记"
      />
    </HomeCard>
  );
}

/**
 * A clip whose meta cannot be parsed gets an empty label and no error.
 */
export function RecentClipsCard({ onOpen }: OpensTarget) {
  return (
    <HomeCard icon={BookmarkIcon} title="最近剪藏" onOpen={onOpen}>
      <HomeNoteRows
        notes={useSelection(recentClips)}
        metaOf={clipSiteLabel}
        emptyText="用浏览器扩展剪藏网页后会出现在这里"
      />
    </HomeCard>
  );
}

export function PinnedNotesCard({ onOpen }: OpensTarget) {
  const notes = useSelection(pinnedNotes);
  return (
    <HomeCard icon={ZezarPinIcon} title="置顶笔记" meta={notes.length} onOpen={onOpen}>
      <HomeNoteRows notes={notes} emptyText="在笔记菜单里选择「置顶」，常用笔记会出现在这里" />
    </HomeCard>
  );
}

/**
 * select must keep its identity between renders, as the imported functions do; an inline arrow
 * would be new each time and make the memo useless.
 */
function useSelection(select: (notes: readonly PageNote[]) => readonly PageNote[]) {
  const notes = useStore((state) => state.notes);
  return useMemo(() => select(notes), [notes, select]);
}
