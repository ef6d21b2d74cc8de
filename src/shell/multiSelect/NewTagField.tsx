/*
 * Turns the typed text into tags and reports those that are new, by Enter or by the button. The
 * text belongs to the owner, who can thus count tags that were typed but not yet added.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import type { KeyboardEvent } from 'react';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { readTypedTags } from '../../utils/notes/tags';

interface NewTagFieldProps {
  readonly text: string;
  readonly onType: (text: string) => void;
  readonly chosen: readonly string[];
  readonly onAdd: (tag: string) => void;
}

/** Chooses tags that there may not be yet. A comma separates them. */
export function NewTagField({ text, onType, chosen, onAdd }: NewTagFieldProps) {
  const tags = new Set(readTypedTags(text));
  // Chosen tags are left out because the dialog passes its toggle as onAdd, which would remove
  // them. If nothing new remains, the text stays in the field; otherwise it is emptied.
  const add = () => {
    const added = [...tags].filter((tag) => !chosen.includes(tag));
    if (added.length === 0) return;
    for (const tag of added) onAdd(tag);
    onType('');
  };
  // An Enter that confirms a word in an input method must not add the unfinished text.
  const addByEnter = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && !isImeComposing(event)) add();
  };

  return (
    <Box sx={{ display: 'flex', gap: '8px' }}>
      <TextField
        autoFocus
        size="small"
        fullWidth
        placeholder="添加新标签..."
        value={text}
        onChange={(event) => onType(event.target.value)}
        onKeyDown={addByEnter}
        slotProps={{ htmlInput: { 'aria-label': '添加新标签' } }}
      />
      <Button variant="outlined" disabled={tags.size === 0} onClick={add}>
        添加
      </Button>
    </Box>
  );
}
