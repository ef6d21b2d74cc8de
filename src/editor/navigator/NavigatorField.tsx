import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { SearchIcon } from '../../icons/listIcons';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import { useFindKey } from './search/useFindKey';

interface NavigatorFieldProps {
  readonly isOpen: boolean;
  readonly value: string;
  readonly onChange: (text: string) => void;
  readonly onStep: (step: 1 | -1) => void;
  readonly onClose: () => void;
}

const LABEL = '搜索大纲 / 书签 / 正文内容…';
/** By then a menu that has opened the panel has handed the focus back to its button. */
const FOCUS_DELAY_MS = 120;

export function NavigatorField({ isOpen, value, onChange, onStep, onClose }: NavigatorFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  const giveFocusBack = useRef<() => void>(null);
  useFindKey(isOpen, () => {
    if (document.activeElement !== input.current) giveFocusBack.current = rememberFocus();
    input.current?.focus();
    input.current?.select();
  });
  useEffect(() => {
    if (!isOpen) return;
    const focus = () => input.current?.focus();
    if (document.activeElement !== input.current) giveFocusBack.current = rememberFocus();
    // At once as well, or the first keys would go into the note.
    focus();
    const timer = setTimeout(focus, FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);

  const answerKey = (event: KeyboardEvent) => {
    if (isImeComposing(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    if (event.key === 'Enter') return onStep(event.shiftKey ? -1 : 1);
    onClose();
    giveFocusBack.current?.();
  };

  return (
    <TextField
      size="small"
      placeholder={LABEL}
      value={value}
      inputRef={input}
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
