/*
 * Draws the search field, whose text the parent holds, and turns Enter, Shift+Enter and Escape
 * into a step forward, a step back and closing.
 */
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import type { KeyboardEvent, Ref } from 'react';
import { SearchIcon } from '../../icons/listIcons';
import { isImeComposing } from '../../utils/dom/isImeComposing';

interface NavigatorFieldProps {
  readonly ref: Ref<HTMLInputElement>;
  readonly value: string;
  readonly onChange: (text: string) => void;
  readonly onStep: (step: 1 | -1) => void;
  readonly onClose: () => void;
}

/**
 * Also the accessible name, as a placeholder is gone once something is typed.
 */
const LABEL = '搜索大纲 / 书签 / 正文内容…';

export function NavigatorField({ ref, value, onChange, onStep, onClose }: NavigatorFieldProps) {
  const answerKey = (event: KeyboardEvent) => {
    // While an input method is composing, Enter and Escape belong to it: they accept or drop its
    // suggestion.
    if (isImeComposing(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    // Only after the test above, or no letter could be typed. Stopping the event keeps handlers
    // further up from answering the same key again.
    event.preventDefault();
    event.stopPropagation();
    if (event.key === 'Enter') return onStep(event.shiftKey ? -1 : 1);
    onClose();
  };

  return (
    <TextField
      size="small"
      placeholder={LABEL}
      value={value}
      inputRef={ref}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={answerKey}
      sx={{ flex: 'none', margin: '0 12px 6px', '& .MuiInputBase-root': { fontSize: '13.5px' } }}
      slotProps={{
        htmlInput: { 'aria-label': LABEL, spellCheck: false },
        input: {
          startAdornment: (
            <InputAdornment position="start">
              <SearchIcon sx={{ fontSize: '17px' }} />
            </InputAdornment>
          ),
        },
      }}
    />
  );
}
