import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useState } from 'react';
import { isImeComposing } from '../../utils/isImeComposing';

interface NewTagFieldProps {
  readonly chosen: readonly string[];
  readonly onAdd: (tag: string) => void;
}

/** Chooses a tag that there may not be yet. */
export function NewTagField({ chosen, onAdd }: NewTagFieldProps) {
  const [text, setText] = useState('');
  const tag = text.trim();
  const add = () => {
    if (tag === '' || chosen.includes(tag)) return;
    onAdd(tag);
    setText('');
  };
  const addByEnter = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && !isImeComposing(event)) add();
  };

  return (
    <Box sx={{ display: 'flex', gap: '8px' }}>
      <TextField
        size="small"
        fullWidth
        placeholder="添加新标签..."
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={addByEnter}
        slotProps={{ htmlInput: { 'aria-label': '添加新标签' } }}
      />
      <Button variant="outlined" disabled={tag === ''} onClick={add}>
        添加
      </Button>
    </Box>
  );
}
