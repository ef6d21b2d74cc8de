/*
 * Draws the line on which a subtask is typed; the text lives in the host, which hears of each
 * change and of the wish to add.
 */
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import { PlusIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { pressAgain } from '../../utils/dom/pressAgain';

interface NewSubtaskFieldProps {
  readonly text: string;
  readonly disabled: boolean;
  readonly onChange: (text: string) => void;
  /**
   * Enter calls it even when the text is empty and the button disabled; `addTyped` then tries the
   * subtasks still waiting to be stored.
   */
  readonly onAdd: () => void;
}

/**
 * An Enter pressed while an input method is composing only confirms the word, so it must not add a
 * half-written subtask.
 */
export function NewSubtaskField({ text, disabled, onChange, onAdd }: NewSubtaskFieldProps) {
  return (
    <Box
      ref={pressAgain}
      sx={{ display: 'flex', alignItems: 'center', gap: '4px', padding: '2px 4px 0 8px' }}
    >
      <InputBase
        fullWidth
        disabled={disabled}
        placeholder="添加子任务..."
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => event.key === 'Enter' && !isImeComposing(event) && onAdd()}
        sx={{ fontSize: '13px' }}
      />
      <CompactIconButton aria-label="添加子任务" disabled={!text.trim()} onClick={onAdd}>
        <PlusIcon />
      </CompactIconButton>
    </Box>
  );
}
