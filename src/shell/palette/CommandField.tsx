import InputBase from '@mui/material/InputBase';
import Typography from '@mui/material/Typography';
import { useEffect, useRef } from 'react';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import { LIST_ID } from './CommandList';
import { rowId } from './CommandRow';
import type { PaletteCommand } from './paletteCommand';

interface CommandFieldProps {
  readonly isOpen: boolean;
  readonly query: string;
  readonly onChange: (query: string) => void;
  readonly selected: PaletteCommand | undefined;
}

export function CommandField({ isOpen, query, onChange, selected }: CommandFieldProps) {
  return (
    <InputBase
      inputRef={useBorrowedFocus(isOpen)}
      value={query}
      onChange={(event) => onChange(event.target.value)}
      placeholder="搜索命令、视图或插件动作..."
      inputProps={{
        role: 'combobox',
        'aria-label': '搜索命令',
        'aria-expanded': true,
        'aria-controls': LIST_ID,
        'aria-activedescendant': selected && rowId(selected),
        spellCheck: false,
        // To the editor of a note that a command has made.
        'data-yields-focus': true,
      }}
      endAdornment={
        <Typography variant="caption" color="textSecondary">
          Esc
        </Typography>
      }
      sx={fieldSx}
    />
  );
}

/** The field has the focus while the palette is open, and gives it back unless a command has moved it. */
function useBorrowedFocus(isOpen: boolean) {
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    const input = field.current;
    if (!isOpen || !input) return;
    const giveFocusBack = rememberFocus();
    // At once, or the first letters would go into the note; and again, when a closing menu has taken it back.
    input.focus();
    const timer = setTimeout(() => input.focus(), 100);
    return () => {
      clearTimeout(timer);
      if (!input.closest('[role="dialog"]')?.contains(document.activeElement)) return;
      input.blur();
      giveFocusBack();
    };
  }, [isOpen]);
  return field;
}

const fieldSx = {
  flexShrink: 0,
  height: '42px',
  margin: '0 12px 4px',
  padding: '0 12px',
  borderRadius: '10px',
  backgroundColor: 'action.hover',
  fontSize: '15px',
} as const;
