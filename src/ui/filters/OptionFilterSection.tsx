import Box from '@mui/material/Box';
import { type FilterOption, FilterOptionChip } from './FilterOptionChip';
import { chipRowSx, FilterSection } from './FilterSection';
import { toggleKey } from './toggleKey';

interface OptionFilterSectionProps {
  readonly title: string;
  readonly options: readonly FilterOption[];
  readonly selectedKeys?: readonly string[];
  readonly onChange: (keys: readonly string[]) => void;
}

/** A filter with a few fixed choices. */
export function OptionFilterSection({
  title,
  options,
  selectedKeys = [],
  onChange,
}: OptionFilterSectionProps) {
  return (
    <FilterSection title={title} selectedItems={selectedKeys} onClearAll={() => onChange([])}>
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
