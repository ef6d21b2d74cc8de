/*
 * Shows a list of options as chips in a titled section and reports the new selection whenever one
 * is clicked or all are cleared. The selection stays with the parent, which has to pass the
 * reported keys back in for the chips to change.
 */
import Box from '@mui/material/Box';
import { type FilterOption, FilterOptionChip } from './FilterOptionChip';
import { chipRowSx, FilterSection, type FilterSectionProps } from './FilterSection';
import { toggleKey } from './toggleKey';

interface OptionFilterSectionProps extends Pick<FilterSectionProps, 'title' | 'icon' | 'sx'> {
  readonly options: readonly FilterOption[];
  readonly selectedKeys?: readonly string[];
  /**
   * Gets the whole new selection, not the key that changed; clearing passes an empty list.
   */
  readonly onChange: (keys: readonly string[]) => void;
}

/** A filter with a few fixed choices. */
export function OptionFilterSection({
  options,
  selectedKeys = [],
  onChange,
  ...section
}: OptionFilterSectionProps) {
  return (
    <FilterSection {...section} selectedItems={selectedKeys} onClearAll={() => onChange([])}>
      <Box sx={chipRowSx}>
        {options.map(({ key, ...option }) => (
          <FilterOptionChip
            key={key}
            {...option}
            value={key}
            isSelected={selectedKeys.includes(key)}
            onClick={() => onChange(toggleKey(selectedKeys, key))}
          />
        ))}
      </Box>
    </FilterSection>
  );
}
