/*
 * Edits the name and text of one quick prompt in local state and reports the result in one of
 * three ways. Saving and cancelling mark the form as answered and call their handlers. If it goes
 * away without either, a changed draft is handed to onLeave. The form also takes the focus when it
 * opens and gives it back when it closes.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import { type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react';
import { inOneLine, startOfText } from '../../../common/cutText';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import type { QuickPrompt } from '../../store/usePrefsStore';
import { rememberFocus } from '../../utils/dom/rememberFocus';

interface PromptFormProps {
  readonly entry: QuickPrompt;
  readonly onSave: (entry: QuickPrompt) => void;
  readonly onCancel: () => void;
  /** What was typed, when the form goes without an answer. */
  readonly onLeave: (entry: QuickPrompt) => void;
}

const NAME_LENGTH = 12;

export function PromptForm({ entry, onSave, onCancel, onLeave }: PromptFormProps) {
  const [label, setLabel] = useState(entry.label);
  const [prompt, setPrompt] = useState(entry.prompt);
  // Spaces alone don't count, in either field.
  const isComplete = label.trim() !== '' && prompt.trim() !== '';
  // A ref, because the leaving handler has to see the answer at once. It is set before onSave or
  // onCancel runs, as those can take the form away.
  const isAnswered = useRef(false);
  const submit = (event: SyntheticEvent) => {
    event.preventDefault();
    if (!isComplete) return;
    isAnswered.current = true;
    onSave({ id: entry.id, label: label.trim(), prompt: prompt.trim() });
  };
  const cancel = () => {
    isAnswered.current = true;
    onCancel();
  };
  // A draft without a prompt is dropped, but a missing name is made from the prompt: with '问甲'
  // typed and no name, the entry is called '问甲' as well.
  useOnLeaving(() => {
    const isChanged = label !== entry.label || prompt !== entry.prompt;
    if (isAnswered.current || !isChanged || prompt.trim() === '') return;
    const name = label.trim() || startOfText(inOneLine(prompt), NAME_LENGTH);
    onLeave({ id: entry.id, label: name, prompt: prompt.trim() });
  });

  // It opens among other controls, and no dialog gives the focus back for it.
  const form = useRef<HTMLFormElement>(null);
  const field = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => {
    // Kept in a constant, because the ref can be empty by the time the cleanup runs.
    const { current } = form;
    // Has to come before the field is focused, or the field itself would be what is remembered.
    const giveFocusBack = rememberFocus();
    field.current?.focus();
    // A layout effect cleans up while the form is still in the page, so activeElement can still be
    // inside it. If the user has already moved the focus elsewhere, it stays there.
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
        <Button size="small" onClick={cancel}>
          取消
        </Button>
        <Button size="small" variant="contained" type="submit" disabled={!isComplete}>
          保存
        </Button>
      </Box>
    </Box>
  );
}
