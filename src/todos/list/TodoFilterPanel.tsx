/*
 * Stacks the filter sections that its caller switches on: tags first, then priorities, then the
 * extra groups. Props that are not named in the parameter list go on to the tag section, while
 * `sx` styles the surrounding box and reaches neither section.
 */
import Box from '@mui/material/Box';
import type { ReactElement } from 'react';
import { TagFilter, type TagFilterProps } from '../../ui/filters/TagFilter';
import { sxList } from '../../ui/styles/sxList';
import { PriorityFilter, type PriorityFilterProps } from './PriorityFilter';

interface TodoFilterPanelProps extends TagFilterProps, PriorityFilterProps {
  readonly showTagFilter?: boolean;
  readonly showPriorityFilter?: boolean;
  /** Each with a key. */
  readonly extraGroups?: readonly ReactElement[];
}

/** The sections inside a filter popover. */
export function TodoFilterPanel({
  showTagFilter = false,
  showPriorityFilter = false,
  selectedPriorities,
  onPrioritiesChange,
  extraGroups = [],
  sx,
  ...tagFilter
}: TodoFilterPanelProps) {
  // With nothing switched on there is no box either, which would otherwise be an empty item in the
  // caller's layout.
  if (!showTagFilter && !showPriorityFilter && extraGroups.length === 0) return null;
  return (
    <Box sx={[{ display: 'flex', flexDirection: 'column', gap: 'inherit' }, ...sxList(sx)]}>
      {showTagFilter && <TagFilter {...tagFilter} />}
      {showPriorityFilter && (
        <PriorityFilter selectedPriorities={selectedPriorities} onPrioritiesChange={onPrioritiesChange} />
      )}
      {extraGroups}
    </Box>
  );
}
