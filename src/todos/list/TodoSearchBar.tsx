import CircularProgress from '@mui/material/CircularProgress';
import { useRef } from 'react';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { translate } from '../../i18n/translate';
import { SortIcon } from '../../icons/listIcons';
import { FilterPopover } from '../../ui/filters/FilterPopover';
import { FilterToggleButton } from '../../ui/filters/FilterToggleButton';
import { OptionFilterSection } from '../../ui/filters/OptionFilterSection';
import { useFiltersVisibility } from '../../ui/filters/useFiltersVisibility';
import { IconMenuButton } from '../../ui/menus/IconMenuButton';
import { SearchField } from '../../ui/SearchField';
import { appearLateSx } from '../../ui/styles/appearLateSx';
import { TodoFilterPanel } from './TodoFilterPanel';
import { countFilters, NO_FILTERS, OPTION_GROUPS, type TodoFilters } from './todoFilters';
import type { TodoSortOrder } from './todoRows';

interface Filtering {
  readonly filters: TodoFilters;
  /**
   * Takes the complete new set of filters, not just the group that changed.
   */
  readonly onFilter: (filters: TodoFilters) => void;
}

export interface TodoSearchBarProps extends Filtering {
  readonly text: string;
  readonly onSearch: (text: string) => void;
  readonly sortBy?: TodoSortOrder;
  /** Without it the order is fixed. */
  readonly onSortByChange?: (order: TodoSortOrder) => void;
  /**
   * The number of rows left after search and filters, for the popover's result line.
   */
  readonly rowCount: number;
  readonly isRefreshing: boolean;
}

/** It is the same in every language. */
const LABEL = messagesZhCN.filters.placeholder.searchTodos;

/** Narrows and orders the todo list. */
export function TodoSearchBar(props: TodoSearchBarProps) {
  const { filters, onFilter, onSortByChange } = props;
  // The popover is placed by this button, so the ref has to reach both.
  const toggleButton = useRef<HTMLButtonElement>(null);
  const { filtersVisible, toggleFiltersVisibility, setFiltersVisible } =
    useFiltersVisibility('todo_filters_visible');
  // Counts the choices of all four groups. It also selects the wording of the result line: with
  // two choices and 3 rows it reads "找到 3 项", with none and 12 rows "共 12 项".
  const filterCount = countFilters(filters);

  return (
    <>
      <SearchField label={LABEL} value={props.text} onChange={props.onSearch}>
        {onSortByChange && (
          <IconMenuButton
            icon={<SortIcon sx={{ fontSize: '18px' }} />}
            tooltip={translate('common.sort')}
            options={listSortOrders()}
            selectedValue={props.sortBy}
            onSelect={onSortByChange}
            sx={{ padding: '5px', borderRadius: '7px', color: 'text.secondary' }}
          />
        )}
        <FilterToggleButton
          ref={toggleButton}
          filtersVisible={filtersVisible}
          onToggle={toggleFiltersVisibility}
          selectedCount={filters.tags.length + filters.priorities.length}
        />
        {props.isRefreshing && <CircularProgress size={10} sx={spinnerSx} />}
      </SearchField>
      <FilterPopover
        open={filtersVisible}
        anchorRef={toggleButton}
        onClose={() => setFiltersVisible(false)}
        title="筛选待办"
        totalSelected={filterCount}
        onClearAll={() => onFilter(NO_FILTERS)}
        resultText={`${filterCount > 0 ? '找到' : '共'} ${props.rowCount} 项`}
      >
        <Sections filters={filters} onFilter={onFilter} />
      </FilterPopover>
    </>
  );
}

function Sections({ filters, onFilter }: Filtering) {
  return (
    <TodoFilterPanel
      showTagFilter
      showPriorityFilter
      isTodoFilter
      selectedTags={filters.tags}
      onTagsChange={(tags) => onFilter({ ...filters, tags })}
      selectedPriorities={filters.priorities}
      onPrioritiesChange={(priorities) => onFilter({ ...filters, priorities })}
      extraGroups={OPTION_GROUPS.map(({ name, title, options }) => (
        <OptionFilterSection
          key={name}
          title={title}
          options={options}
          selectedKeys={filters[name]}
          onChange={(keys) => onFilter({ ...filters, [name]: keys })}
        />
      ))}
    />
  );
}

function listSortOrders(): readonly { value: TodoSortOrder; label: string }[] {
  return [
    { value: 'priority', label: translate('todos.sortByPriority') },
    { value: 'dueDate', label: translate('todos.sortByDueDate') },
    { value: 'createdAt', label: translate('todos.sortByCreated') },
  ];
}

/** In the field's margin, so that the buttons don't jump at each reload. */
const spinnerSx = { position: 'absolute', right: '3px', top: 'calc(50% - 5px)', ...appearLateSx } as const;
