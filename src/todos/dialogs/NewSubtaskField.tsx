import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import { useState } from 'react';
import { PlusIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { isImeComposing } from '../../utils/isImeComposing';

export interface NewSubtaskFieldProps {
  readonly disabled: boolean;
  /** Answers whether it was added. */
  readonly onAdd: (content: string) => Promise<boolean>;
}

export function NewSubtaskField({ disabled, onAdd }: NewSubtaskFieldProps) {
  const [text, setText] = useState('');
  const content = text.trim();
  const add = async () => {
    if (!content) return;
    // At once, so that a second Enter adds nothing and the next subtask can be typed.
    setText('');
    if (!(await onAdd(content))) setText((typed) => typed || text);
  };
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', padding: '2px 4px 0 8px' }}>
      <InputBase
        fullWidth
        disabled={disabled}
        placeholder="添加子任务..."
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => event.key === 'Enter' && !isImeComposing(event) && add()}
        sx={{ fontSize: '13px' }}
      />
      <CompactIconButton aria-label="添加子任务" disabled={!content} onClick={add}>
        <PlusIcon />
      </CompactIconButton>
    </Box>
  );
}
