/*
 * Renders the search box of the palette as a controlled input that keeps the DOM focus while the
 * choice moves in the list below it. Its ARIA attributes name the list and the selected row by
 * their element ids, so a screen reader can follow a selection that the focus itself does not
 * visit.
 */
import InputBase from '@mui/material/InputBase';
import Typography from '@mui/material/Typography';
import type { Ref } from 'react';
import { LIST_ID } from './CommandList';
import { rowId } from './CommandRow';
import type { PaletteCommand } from './paletteCommand';

interface CommandFieldProps {
  readonly ref: Ref<HTMLInputElement>;
  readonly query: string;
  readonly onChange: (query: string) => void;
  /**
   * Undefined when no command matches; the field then names no active row.
   */
  readonly selected: PaletteCommand | undefined;
}

export function CommandField({ ref, query, onChange, selected }: CommandFieldProps) {
  return (
    <InputBase
      inputRef={ref}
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

const fieldSx = {
  flexShrink: 0,
  height: '42px',
  margin: '0 12px 4px',
  padding: '0 12px',
  borderRadius: '10px',
  backgroundColor: 'action.hover',
  fontSize: '15px',
} as const;
