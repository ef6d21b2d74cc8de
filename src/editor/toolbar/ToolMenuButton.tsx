/*
 * Shows a toolbar button with an arrow and the menu that it opens. The clicked element is the
 * whole state: as long as it is held, the menu is open and placed by it, and null means closed. A
 * choice closes the menu first and runs the option afterwards, in that order.
 */
import Box from '@mui/material/Box';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { ChevronDownIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { colorDotSx } from '../../ui/styles/colorDotSx';
import { keepEvents } from '../../utils/dom/keepEvents';

interface ToolOption {
  /**
   * Serves as the React key as well, so no two options of one menu may share a label.
   */
  readonly label: string;
  readonly icon?: ReactNode;
  readonly hint?: string;
  /** Shown as a dot. */
  readonly color?: string;
  readonly run: () => void;
}

interface ToolMenuButtonProps {
  readonly title: string;
  readonly disabled: boolean;
  readonly tabIndex: number;
  readonly 'aria-pressed'?: true;
  /**
   * Shown in the given order. The array may be built anew on each render, since nothing here
   * remembers an option.
   */
  readonly options: readonly ToolOption[];
  /** The face of the button, beside its arrow. */
  readonly children?: ReactNode;
}

/** A button of the toolbar that opens a menu of variants. */
export function ToolMenuButton({ options, children, ...button }: ToolMenuButtonProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  // React would otherwise batch the change of state and render the closed menu only after this
  // handler has returned, which is after the option has run. flushSync renders it before the next
  // statement.
  const choose = (option: ToolOption) => {
    // At once, because a closing menu gives the focus back: later it would take it from the text.
    flushSync(close);
    option.run();
  };

  // The arrow is inside the button, so a click on the face opens the menu too. Icon, hint and dot
  // of an option are left out one by one where they are not given.
  return (
    <>
      <CompactIconButton
        {...button}
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {children}
        <ChevronDownIcon style={{ fontSize: 11, marginRight: -2, opacity: 0.7 }} />
      </CompactIconButton>
      <Menu {...keepEvents} anchorEl={anchor} open={anchor !== null} onClose={close}>
        {options.map((option) => (
          <MenuItem key={option.label} dense onClick={() => choose(option)}>
            {option.icon && <ListItemIcon>{option.icon}</ListItemIcon>}
            {option.label}
            {option.hint && (
              <Box
                component="span"
                sx={{
                  marginLeft: 'auto',
                  paddingLeft: '24px',
                  color: 'text.secondary',
                  whiteSpace: 'normal',
                }}
              >
                {option.hint}
              </Box>
            )}
            {option.color && (
              <Box
                component="span"
                sx={{ ...colorDotSx(8), marginLeft: '10px', backgroundColor: option.color }}
              />
            )}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
