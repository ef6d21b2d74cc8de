import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import type { FormEvent, KeyboardEvent } from 'react';
import { PlusIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { pressAgain } from '../../utils/dom/pressAgain';
import type { useQuickAdd } from './useQuickAdd';

export function QuickAddField({ text, setText, canAdd, add }: ReturnType<typeof useQuickAdd>) {
  // Without this the browser would send the form and load the page anew.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    void add();
  };
  // Enter that accepts IME characters would otherwise submit the half-written text.
  const keepComposing = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && isImeComposing(event)) event.preventDefault();
  };
  // The disabled submit button also keeps Enter from submitting, as browsers do not submit a form
  // by key while its default button is disabled.
  return (
    <Box
      ref={pressAgain}
      component="form"
      onSubmit={submit}
      // The menu of the editor around it would cut and paste in the note.
      onContextMenu={(event) => event.stopPropagation()}
      sx={{ flex: '1 1 160px', display: 'flex', alignItems: 'center', gap: '5px', marginLeft: '-4px' }}
    >
      <CompactIconButton type="submit" aria-label="新增清单待办" disabled={!canAdd}>
        <PlusIcon />
      </CompactIconButton>
      <InputBase
        fullWidth
        placeholder="添加一条待办…"
        value={text}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={keepComposing}
        sx={{ fontSize: '14px' }}
      />
    </Box>
  );
}
