/*
 * Draws the search field with a filter button inside, and the popover that this button opens and
 * closes. Neither the text nor the filters are kept here: they come in as props, and a change goes
 * out through onSearch or onFilter.
 */
import { useRef } from 'react';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { FilterPopover } from '../../ui/filters/FilterPopover';
import { FilterToggleButton } from '../../ui/filters/FilterToggleButton';
import { OptionFilterSection } from '../../ui/filters/OptionFilterSection';
import { TagFilter } from '../../ui/filters/TagFilter';
import { useFiltersVisibility } from '../../ui/filters/useFiltersVisibility';
import { SearchField } from '../../ui/SearchField';
import { countFilters, NO_FILTERS, type NoteFilters, OPTION_FILTERS } from './noteFilters';

interface SearchBarProps {
  readonly text: string;
  readonly onSearch: (text: string) => void;
  readonly filters: NoteFilters;
  /**
   * Takes the complete set of filters, not just the part that changed.
   */
  readonly onFilter: (filters: NoteFilters) => void;
  /** How many notes pass. */
  readonly noteCount: number;
}

/** It is the same in every language. */
const LABEL = messagesZhCN.filters.placeholder.searchNotes;

/** Narrows the list by a text and by filters. */
export function SearchBar({ text, onSearch, filters, onFilter, noteCount }: SearchBarProps) {
  // The popover takes its position from this button.
  const toggleButton = useRef<HTMLButtonElement>(null);
  const { filtersVisible, toggleFiltersVisibility, setFiltersVisible } =
    useFiltersVisibility('note_filters_visible');
  // Used for the button, the popover's total and the wording of the result: with a count of 2 and
  // five notes it reads 找到 5 篇, with a count of 0 共 5 篇.
  const filterCount = countFilters(filters);

  // A change copies the current filters and replaces one field, so the other choices stay. The
  // name of an option filter is also its key in filters, so a new entry in OPTION_FILTERS needs a
  // field of that name.
  return (
    <>
      <SearchField label={LABEL} value={text} onChange={onSearch}>
        <FilterToggleButton
          ref={toggleButton}
          filtersVisible={filtersVisible}
          onToggle={toggleFiltersVisibility}
          selectedCount={filterCount}
        />
      </SearchField>
      <FilterPopover
        open={filtersVisible}
        anchorRef={toggleButton}
        onClose={() => setFiltersVisible(false)}
        title="筛选笔记"
        totalSelected={filterCount}
        onClearAll={() => onFilter(NO_FILTERS)}
        resultText={`${filterCount > 0 ? '找到' : '共'} ${noteCount} 篇`}
      >
        <TagFilter selectedTags={filters.tags} onTagsChange={(tags) => onFilter({ ...filters, tags })} />
        {OPTION_FILTERS.map(({ name, title, options }) => (
          <OptionFilterSection
            key={name}
            title={title}
            options={options}
            selectedKeys={filters[name]}
            onChange={(keys) => onFilter({ ...filters, [name]: keys })}
          />
        ))}
      </FilterPopover>
    </>
  );
}
