/*
 * Draws a search input with an icon at its start and, while there is text, a button that clears
 * it. It holds no text of its own: typing and clearing both go through onChange, and the field
 * shows whatever value comes back.
 */
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import type { ReactNode } from 'react';
import { CloseIcon } from '../icons/controlIcons';
import { SearchIcon } from '../icons/listIcons';
import { CompactIconButton } from './CompactIconButton';

interface SearchFieldProps {
  /**
   * Also names the input for screen readers, even where another placeholder is shown.
   */
  readonly label: string;
  /** The label, unless there is another. */
  readonly placeholder?: string;
  readonly value: string;
  /**
   * Gets the whole new text, not the event; clearing sends an empty string.
   */
  readonly onChange: (text: string) => void;
  readonly autoFocus?: boolean;
  /** Stands at the right end. */
  readonly children?: ReactNode;
}

/** The search above a list of the sidebar. */
export function SearchField({
  label,
  placeholder = label,
  value,
  onChange,
  autoFocus,
  children,
}: SearchFieldProps) {
  // The value is compared untrimmed, so a single space already brings up the clear button. The
  // caller's children stand to the right of it, whether it is shown or not.
  return (
    <TextField
      size="small"
      fullWidth
      autoFocus={autoFocus}
      placeholder={placeholder}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      sx={{ '& .MuiInputBase-root': { fontSize: '14px' } }}
      slotProps={{
        htmlInput: { 'aria-label': label, spellCheck: false },
        input: {
          startAdornment: (
            <InputAdornment position="start">
              <SearchIcon sx={{ fontSize: '18px' }} />
            </InputAdornment>
          ),
          endAdornment: (
            <>
              {value !== '' && (
                <CompactIconButton title="清除搜索" onClick={() => onChange('')}>
                  <CloseIcon />
                </CompactIconButton>
              )}
              {children}
            </>
          ),
        },
      }}
    />
  );
}
