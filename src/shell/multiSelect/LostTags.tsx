/*
 * Works out from the loaded notes which tags would vanish if newTags replaced the present ones,
 * and renders nothing if none would.
 */
import Typography from '@mui/material/Typography';
import { useAllNotes } from '../../store/useAllNotes';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';

interface LostTagsProps {
  readonly noteIds: MultiSelectReport['selectedIds'];
  /** All that the notes will have. */
  readonly newTags: readonly string[];
}

/** Says what goes when tags take the place of others. */
export function LostTags({ noteIds, newTags }: LostTagsProps) {
  const notes = useAllNotes();
  // Both sides are compared as strings, so an id 4 also matches '4'.
  const chosen = new Set(noteIds.map(String));
  // One entry for each note that loses something. The set keeps a tag that a note lists twice from
  // being counted twice.
  const lost = notes
    .filter(({ id }) => chosen.has(String(id)))
    .map(({ tags }) => [...new Set(tags)].filter((tag) => !newTags.includes(tag)))
    .filter((tags) => tags.length > 0);
  if (lost.length === 0) return null;

  // Notes with Work, A and Work, B and no new tags give Work (2), A (1), B (1): the most frequent
  // first, equal ones in the order met.
  const counts = new Map<string, number>();
  for (const tag of lost.flat()) counts.set(tag, (counts.get(tag) ?? 0) + 1);
  const names = [...counts]
    .sort(([, one], [, other]) => other - one)
    .map(([tag, count]) => `${tag} (${count})`);
  return (
    <Typography
      variant="body2"
      role="status"
      sx={[thinScrollbarSx, { maxHeight: '100px', overflowY: 'auto', color: 'warning.main' }]}
    >
      {`${lost.length} 个笔记会失去标签：${names.join('、')}。原来的标签留在各笔记的「历史版本」中`}
    </Typography>
  );
}
