import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import { type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react';
import type { QuickPrompt } from '../../store/usePrefsStore';
import { rememberFocus } from '../../utils/dom/rememberFocus';

interface PromptFormProps {
  readonly entry: QuickPrompt;
  readonly onSave: (entry: QuickPrompt) => void;
  readonly onCancel: () => void;
}

export function PromptForm({ entry, onSave, onCancel }: PromptFormProps) {
  const [label, setLabel] = useState(entry.label);
  const [prompt, setPrompt] = useState(entry.prompt);
  const isComplete = label.trim() !== '' && prompt.trim() !== '';
  const submit = (event: SyntheticEvent) => {
    event.preventDefault();
    if (isComplete) onSave({ id: entry.id, label: label.trim(), prompt: prompt.trim() });
  };

  // It opens among other controls, and no dialog gives the focus back for it.
  const form = useRef<HTMLFormElement>(null);
  const field = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => {
    const { current } = form;
    const giveFocusBack = rememberFocus();
    field.current?.focus();
    return () => {
      if (current?.contains(document.activeElement)) giveFocusBack();
    };
  }, []);

  return (
    <Box
      ref={form}
      component="form"
      onSubmit={submit}
      sx={{ display: 'grid', gap: '12px', paddingTop: '4px' }}
    >
      <TextField
        inputRef={field}
        size="small"
        label="快捷方式名称"
        placeholder="例如：生成周报"
        value={label}
        onChange={(event) => setLabel(event.target.value)}
      />
      <TextField
        multiline
        minRows={3}
        maxRows={6}
        size="small"
        label="Prompt 内容"
        placeholder="填写完整提示词…"
        value={prompt}
        onChange={(event) => setPrompt(event.target.value)}
      />
      <Box sx={{ display: 'flex', justifyContent: 'flex-end', gap: '6px' }}>
        <Button size="small" onClick={onCancel}>
          取消
        </Button>
        <Button size="small" variant="contained" type="submit" disabled={!isComplete}>
          保存
        </Button>
      </Box>
    </Box>
  );
}
