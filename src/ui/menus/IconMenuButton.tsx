/*
 * Draws an icon button with a tooltip and the menu that it opens, where the option equal to
 * `selectedValue` is highlighted. A click stores the button as the anchor, which opens the menu;
 * choosing a row reports its value through `onSelect` and clears the anchor again. The choice
 * itself isn't kept here: the highlight moves when the parent passes a new `selectedValue`.
 */
import IconButton from '@mui/material/IconButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import type { PopoverOrigin } from '@mui/material/Popover';
import type { CSSObject, SxProps, Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { type ComponentType, type ReactElement, useState } from 'react';
import { keepEvents } from '../../utils/dom/keepEvents';
import { sxList } from '../styles/sxList';

interface IconMenuOption<Value> {
  readonly value: Value;
  /**
   * Serves as the React key of the row as well, so labels must differ within one menu.
   */
  readonly label: string;
  readonly icon?: ComponentType<{ readonly fontSize?: 'small' }>;
}

interface IconMenuButtonProps<Value> {
  readonly icon: ReactElement;
  readonly tooltip: string;
  readonly options?: readonly IconMenuOption<Value>[];
  readonly selectedValue?: Value;
  readonly onSelect: (value: Value) => void;
  readonly anchorOrigin?: PopoverOrigin;
  readonly transformOrigin?: PopoverOrigin;
  readonly sx?: SxProps<Theme>;
}

/** A button with an icon that opens a menu in which one option is chosen. */
export function IconMenuButton<Value>({
  icon,
  tooltip,
  options = [],
  selectedValue,
  onSelect,
  anchorOrigin = { vertical: 'bottom', horizontal: 'right' },
  transformOrigin = { vertical: 'top', horizontal: 'right' },
  sx,
}: IconMenuButtonProps<Value>) {
  // Both the place of the menu and whether it is open: null means closed, so the two can't
  // disagree.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  // The value is reported before the menu closes, and choosing the selected option again reports
  // it again.
  const choose = (value: Value) => {
    onSelect(value);
    close();
  };

  return (
    <>
      <Tooltip title={tooltip}>
        <IconButton
          aria-haspopup="menu"
          aria-expanded={anchor !== null}
          onClick={(event) => setAnchor(event.currentTarget)}
          sx={[{ color: 'text.primary', '&:hover': { backgroundColor: 'action.hover' } }, ...sxList(sx)]}
        >
          {icon}
        </IconButton>
      </Tooltip>
      <Menu
        {...keepEvents}
        anchorEl={anchor}
        open={anchor !== null}
        onClose={close}
        anchorOrigin={anchorOrigin}
        transformOrigin={transformOrigin}
        slotProps={{ paper: { sx: { minWidth: '160px' } } }}
      >
        {options.map(({ value, label, icon: Icon }) => {
          // Compared by identity, so an object as a value must be the very same one. Without a
          // `selectedValue` no row is marked, unless an option's own value is undefined.
          const isSelected = value === selectedValue;
          return (
            <MenuItem
              key={label}
              selected={isSelected}
              onClick={() => choose(value)}
              sx={(theme) => rowSx(theme, isSelected)}
            >
              {Icon && (
                <ListItemIcon sx={{ color: isSelected ? 'inherit' : 'text.secondary' }}>
                  <Icon fontSize="small" />
                </ListItemIcon>
              )}
              {label}
            </MenuItem>
          );
        })}
      </Menu>
    </>
  );
}

/**
 * The kit has its own backgrounds for a selected row, also under the pointer and with keyboard
 * focus. The selectors name those states to replace them; a plain background would lose to the
 * more specific rules.
 */
function rowSx({ palette }: Theme, isSelected: boolean): CSSObject {
  if (!isSelected) return { fontWeight: 400, '&:hover': { backgroundColor: palette.action.hover } };
  return {
    fontWeight: 600,
    color: palette.primary.contrastText,
    '&.Mui-selected, &.Mui-selected.Mui-focusVisible': { backgroundColor: palette.primary.light },
    '&.Mui-selected:hover': { backgroundColor: palette.primary.main },
  };
}
