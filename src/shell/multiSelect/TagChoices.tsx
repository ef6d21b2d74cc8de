/*
 * Loads the existing tags, narrows them by the search text and shows them as chips that can be
 * switched on and off. The search only hides chips: what is chosen lives with the owner and stays
 * chosen when its chip is filtered out.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { toTagSearch } from '../../../common/parseTags';
import type { TagRecord } from '../../../common/types/notes/tag';
import { SearchField } from '../../ui/SearchField';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { useAnswer } from '../../utils/hooks/useAnswer';

interface TagChoicesProps {
  readonly getAllTags: () => Promise<readonly TagRecord[]>;
  readonly chosen: readonly string[];
  readonly onToggle: (tag: string) => void;
}

/** The tags that there are, to choose from. */
export function TagChoices({ getAllTags, chosen, onToggle }: TagChoicesProps) {
  // Undefined until there is an answer, so the list starts out empty.
  const tags = useAnswer(getAllTags, { failure: '加载标签失败' }) ?? [];
  const [search, setSearch] = useState('');
  // Both sides are put in lower case, so wo finds Work. An empty term is contained in each name
  // and lets all tags through.
  const wanted = toTagSearch(search).toLowerCase();
  const matching = tags.filter(({ name }) => name.toLowerCase().includes(wanted));

  return (
    <>
      <SearchField label="搜索标签" placeholder="搜索标签..." value={search} onChange={setSearch} />
      <Box>
        <Typography variant="subtitle2" gutterBottom>{`可选标签 (${matching.length})`}</Typography>
        <Box sx={[thinScrollbarSx, boxSx]}>
          {matching.map(({ name, usage_count }) => {
            // Unlike the search, this comparison is exact: a chosen work does not mark the chip
            // Work.
            const isChosen = chosen.includes(name);
            return (
              <Chip
                key={name}
                size="small"
                label={`${name} (${usage_count ?? 0})`}
                color={isChosen ? 'primary' : 'default'}
                variant={isChosen ? 'filled' : 'outlined'}
                aria-pressed={isChosen}
                onClick={() => onToggle(name)}
              />
            );
          })}
          {matching.length === 0 && (
            <Typography variant="body2" color="textSecondary">
              {search === '' ? '暂无可用标签' : '没有找到匹配的标签'}
            </Typography>
          )}
        </Box>
      </Box>
    </>
  );
}

/**
 * The colour must follow the border, because the shorthand would reset it. The radius is a string
 * because sx multiplies a plain number by the radius of the theme.
 */
const boxSx = {
  display: 'flex',
  flexWrap: 'wrap',
  alignContent: 'flex-start',
  gap: '6px',
  maxHeight: '200px',
  padding: '10px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '10px',
} as const;
