import type { ReactElement } from 'react';
import { TagFilter, type TagFilterProps } from '../../ui/filters/TagFilter';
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
  extraGroups,
  ...tagFilter
}: TodoFilterPanelProps) {
  return (
    <>
      {showTagFilter && <TagFilter {...tagFilter} />}
      {showPriorityFilter && (
        <PriorityFilter selectedPriorities={selectedPriorities} onPrioritiesChange={onPrioritiesChange} />
      )}
      {extraGroups}
    </>
  );
}
