import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import InputAdornment from '@mui/material/InputAdornment';
import Skeleton from '@mui/material/Skeleton';
import TextField from '@mui/material/TextField';
import { useMemo, useState } from 'react';
import { toTagSearch } from '../../../common/parseTags';
import type { TagUsage } from '../../../common/types/notes/tag';
import { findBridge, invokeChannel } from '../../api/bridge';
import { CloseIcon } from '../../icons/controlIcons';
import { useAnswer } from '../../utils/hooks/useAnswer';
import { tagColor } from '../../utils/notes/tagColor';
import { thinScrollbarSx } from '../styles/scrollbars';
import { FilterOptionChip } from './FilterOptionChip';
import { chipRowSx, FilterSection, type FilterSectionProps } from './FilterSection';
import { buildTagTree, type TagTreeEntry, tagLabel } from './tagTree';
import { toggleKey } from './toggleKey';

export interface TagFilterProps extends Pick<FilterSectionProps, 'sx'> {
  /**
   * Gets the whole new selection, with a newly chosen tag at the end.
   */
  readonly selectedTags?: readonly string[];
  readonly onTagsChange: (names: readonly string[]) => void;
  /** The tags of todos in place of those of notes. */
  readonly isTodoFilter?: boolean;
  /** Makes no difference: the tags of what lies in the trash are never offered. */
  readonly showDeleted?: boolean;
}

const MAX_ENTRIES_WITHOUT_SEARCH = 12;
/**
 * The widths double as React keys below, so no two may be the same.
 */
const PLACEHOLDER_WIDTHS = [86, 64, 112, 74, 98, 68];

/** The tags that are in use. It isn't there when there are none. */
export function TagFilter({ selectedTags = [], onTagsChange, isTodoFilter = false, sx }: TagFilterProps) {
  // A failed load ends in the same empty list as having no tags, and so hides the filter.
  const tags = useAnswer(() => loadTagsInUse(isTodoFilter), { failure: '加载标签失败', fallback: [] });
  const [search, setSearch] = useState('');
  const tree = useMemo(() => buildTagTree(tags ?? []), [tags]);
  // Comes after the hooks, which React needs to run in the same order on each render. While the
  // tags are still loading there is no list, so this doesn't apply yet.
  if (tags?.length === 0) return null;

  // Counts tree entries, including roots that are no tags: twelve tags of which one is "life/b"
  // without a "life" make thirteen entries and bring up the search.
  const isSearchable = tree.length > MAX_ENTRIES_WITHOUT_SEARCH;
  // Without the search field the text is ignored, so that nothing typed earlier can filter a list
  // that offers no way to clear it. The empty string matches each name.
  const wanted = isSearchable ? toTagSearch(search).toLowerCase() : '';
  const entries = tree.filter(({ name }) => name.toLowerCase().includes(wanted));

  return (
    <FilterSection title="标签" sx={sx} selectedItems={selectedTags} onClearAll={() => onTagsChange([])}>
      {isSearchable && <TagSearchField text={search} onChange={setSearch} />}
      <Box sx={{ ...thinScrollbarSx, ...chipRowSx, maxHeight: '132px', scrollbarGutter: 'auto' }}>
        {!tags && <Placeholders />}
        {tags && entries.length === 0 && (
          <Box sx={{ fontSize: '12.5px', color: 'text.secondary' }}>没有匹配的标签</Box>
        )}
        {entries.map((entry, index) => {
          // Such a root draws nothing itself; the entry after it shows its name. That entry is its
          // first child even after filtering, because a child's name contains the root's and so
          // matches whatever the root matches.
          if (entry.isVirtual) return null;
          const above = entries[index - 1];
          return (
            <TagEntry
              key={entry.name}
              entry={entry}
              root={above?.isVirtual ? above : undefined}
              isSelected={selectedTags.includes(entry.name)}
              onClick={() => onTagsChange(toggleKey(selectedTags, entry.name))}
            />
          );
        })}
      </Box>
    </FilterSection>
  );
}

interface TagEntryProps {
  readonly entry: TagTreeEntry;
  /** No tag itself: its name stands before the first one below it, on the same line if there is room. */
  readonly root: TagTreeEntry | undefined;
  readonly isSelected: boolean;
  readonly onClick: () => void;
}

/**
 * The chip shows the short label, while its value and colour come from the full name. With a root,
 * name and chip share a box, so that they wrap to a new line together.
 */
function TagEntry({ entry, root, isSelected, onClick }: TagEntryProps) {
  const chip = (
    <FilterOptionChip
      label={tagLabel(entry)}
      value={entry.name}
      color={tagColor(entry.name)}
      count={entry.usage_count}
      isSelected={isSelected}
      onClick={onClick}
    />
  );
  if (!root) return chip;
  return (
    <Box sx={{ ...chipRowSx, alignItems: 'center', maxWidth: '100%' }}>
      <Box sx={{ fontSize: '12.5px', color: 'text.secondary', overflowWrap: 'anywhere' }}>
        {tagLabel(root)}
      </Box>
      {chip}
    </Box>
  );
}

function Placeholders() {
  return PLACEHOLDER_WIDTHS.map((width) => (
    <Skeleton key={width} variant="rounded" width={width} height={28} sx={{ borderRadius: '8px' }} />
  ));
}

interface TagSearchFieldProps {
  readonly text: string;
  readonly onChange: (text: string) => void;
}

/**
 * The text is kept by the parent, which needs it for filtering. The button that empties the field
 * is there just while it holds something.
 */
function TagSearchField({ text, onChange }: TagSearchFieldProps) {
  return (
    <TextField
      fullWidth
      size="small"
      placeholder="搜索标签"
      value={text}
      onChange={(event) => onChange(event.target.value)}
      sx={{
        marginBottom: '8px',
        '& .MuiInputBase-input': { height: '18px', padding: '6px 10px', fontSize: '12.5px' },
      }}
      slotProps={{
        htmlInput: { 'aria-label': '搜索标签' },
        input: {
          endAdornment: text && (
            <InputAdornment position="end">
              <IconButton size="small" edge="end" aria-label="清除标签搜索" onClick={() => onChange('')}>
                <CloseIcon sx={{ fontSize: '14px' }} />
              </IconButton>
            </InputAdornment>
          ),
        },
      }}
    />
  );
}

async function loadTagsInUse(ofTodos: boolean): Promise<readonly TagUsage[]> {
  const tags = await (ofTodos ? invokeChannel('todo:getTodoTagStats') : loadNoteTags());
  return tags.filter((tag) => tag.usage_count > 0);
}

async function loadNoteTags(): Promise<readonly TagUsage[]> {
  const api = findBridge()?.tags;
  if (!api) return [];
  // Has to finish before the tags are read, or the usage counts that decide which tags are offered
  // could be out of date.
  await api.recalculateUsage();
  const answer = await api.getAll({ limit: -1 });
  // Thrown so that a refusal takes the same way as a failed call, to the failure handling in
  // TagFilter.
  if (!answer.success) throw new Error(answer.error);
  return answer.data ?? [];
}
