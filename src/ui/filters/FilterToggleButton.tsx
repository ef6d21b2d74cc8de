/*
 * Draws the button that shows or hides the filters, with a badge for the number of choices in
 * force. The visibility belongs to the parent: a click calls onToggle, and the new state comes
 * back as a prop.
 */
import Badge from '@mui/material/Badge';
import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import { alpha } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import type { Ref } from 'react';
import { FilterIcon } from './FilterIcon';

interface FilterToggleButtonProps {
  readonly filtersVisible: boolean;
  readonly onToggle: () => void;
  /**
   * Also the button's accessible name, since its content is just an icon.
   */
  readonly tooltipTitle?: string;
  readonly size?: IconButtonProps['size'];
  readonly disabled?: boolean;
  /** How many choices are in force. */
  readonly selectedCount?: number;
  /** The popover opens beneath it. */
  readonly ref?: Ref<HTMLButtonElement>;
}

export function FilterToggleButton({
  filtersVisible,
  onToggle,
  tooltipTitle = '显示/隐藏筛选器',
  size = 'small',
  disabled = false,
  selectedCount = 0,
  ref,
}: FilterToggleButtonProps) {
  // Choices in force keep the icon accented while the filters are hidden. With two choices and a
  // closed panel, the icon is coloured, the badge shows 2 and the background stays transparent. At
  // zero the badge hides itself.
  const isActive = filtersVisible || selectedCount > 0;
  return (
    <Badge
      badgeContent={selectedCount}
      color="primary"
      sx={{ '& .MuiBadge-badge': { height: '15px', minWidth: '15px', padding: '0 4px', fontSize: '10px' } }}
    >
      <Tooltip title={tooltipTitle}>
        <IconButton
          ref={ref}
          size={size}
          aria-label={tooltipTitle}
          aria-pressed={filtersVisible}
          disabled={disabled}
          onClick={onToggle}
          sx={({ palette }) => ({
            borderRadius: '7px',
            color: isActive ? palette.iconAccent : palette.text.secondary,
            backgroundColor: filtersVisible ? alpha(palette.primary.main, 0.12) : 'transparent',
          })}
        >
          <FilterIcon sx={{ fontSize: '18px' }} />
        </IconButton>
      </Tooltip>
    </Badge>
  );
}
