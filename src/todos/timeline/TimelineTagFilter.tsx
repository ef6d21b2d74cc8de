/*
 * Shows the tags of the notes with their counts, narrows them by a typed search and toggles them
 * in the timeline filter. The search limits which chips are drawn and nothing else: the chosen
 * tags are in the main store, so one that the search hides stays chosen and still counts in the
 * number beside the heading.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { useMemo } from 'react';
import { create } from 'zustand';
import { inOneLine } from '../../../common/cutText';
import { toTagSearch } from '../../../common/parseTags';
import { useAllNotes } from '../../store/useAllNotes';
import { useStore } from '../../store/useStore';
import { FilterOptionChip } from '../../ui/filters/FilterOptionChip';
import { chipRowSx, FilterSection } from '../../ui/filters/FilterSection';
import { SearchField } from '../../ui/SearchField';
import { tagColor } from '../../utils/notes/tagColor';
import { countTags } from './countTags';

/** Outlasts a visit to another view, as the filter does. */
const useTagSearch = create(() => '');

export function TimelineTagFilter() {
  const selected = useStore((state) => state.timelineFilter.tags);
  const toggleTag = useStore((state) => state.toggleTimelineTag);
  const search = useTagSearch();
  const notes = useAllNotes();
  // Both sides are compared in lower case. When this is empty, every name contains it and the
  // whole list is shown.
  const wanted = toTagSearch(search).toLowerCase();
  // Counting is repeated only when the notes change; the cheaper filtering runs at each draw, and
  // so with each key typed.
  const tags = useMemo(() => countTags(notes), [notes]).filter(({ name }) =>
    name.toLowerCase().includes(wanted),
  );

  // The full name serves as key, value, colour source and test for being chosen. Only the label
  // goes through `inOneLine`, so tags whose labels look alike are still told apart.
  return (
    <FilterSection
      title="标签"
      aside={selected.length > 0 && <Chip size="small" color="primary" label={`已选 ${selected.length}`} />}
    >
      <SearchField label="搜索标签" value={search} onChange={(text) => useTagSearch.setState(text, true)} />
      <Box sx={{ ...chipRowSx, marginTop: '10px' }}>
        {tags.map(({ name, count }) => (
          <FilterOptionChip
            key={name}
            value={name}
            label={inOneLine(name)}
            count={count}
            color={tagColor(name)}
            isSelected={selected.includes(name)}
            onClick={toggleTag}
          />
        ))}
        {tags.length === 0 && <Box sx={noTagsSx}>{wanted ? '没有匹配的标签' : '暂无可用标签'}</Box>}
      </Box>
    </FilterSection>
  );
}

const noTagsSx = {
  flex: 1,
  padding: '14px',
  borderRadius: '10px',
  textAlign: 'center',
  fontSize: '12.5px',
  color: 'text.secondary',
  backgroundColor: 'action.hover',
} as const;
