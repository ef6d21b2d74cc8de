/*
 * Switches between three views by a single state: the chips, the list for managing them, or the
 * form for one entry. The state is either a view's name or the entry being edited, so the form
 * never opens without one. All views read the same prompts object from useQuickPrompts, and what
 * the form saves shows in the other two after the store changes.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { SlidersIcon } from '../../icons/assistantIcons';
import { PlusIcon } from '../../icons/controlIcons';
import type { QuickPrompt } from '../../store/usePrefsStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { PromptForm } from './PromptForm';
import { PromptList } from './PromptList';
import { PromptPanel } from './PromptPanel';
import { type DefaultPrompt, type PromptScope, useQuickPrompts } from './useQuickPrompts';

interface QuickPromptsEditorProps {
  readonly defaults: readonly DefaultPrompt[];
  readonly scope?: PromptScope;
  readonly onSelect: (prompt: string) => void;
}

/** Chips that begin a conversation, and in their place the panel in which the user changes them. */
export function QuickPromptsEditor({ defaults, scope = 'general', onSelect }: QuickPromptsEditorProps) {
  const prompts = useQuickPrompts(scope, defaults);
  const [shown, show] = useState<'chips' | 'list' | QuickPrompt>('chips');
  const showList = () => show('list');
  const close = () => show('chips');
  // The new entry lives only in this state until it is saved. Its id is in no list yet, so saving
  // adds it at the end instead of replacing another, and cancelling leaves no trace.
  const add = () => show({ id: crypto.randomUUID(), label: '', prompt: '' });

  // PromptList gets show itself as onEdit, so the clicked entry becomes the state and opens the
  // form.
  if (shown === 'list') {
    return (
      <PromptPanel title="管理快速开始" onClose={close}>
        <PromptList prompts={prompts} onEdit={show} onAdd={add} onDone={close} />
      </PromptPanel>
    );
  }
  if (shown !== 'chips') {
    // Tells a new entry from a stored one by its id, as both open the same form.
    const isKnown = prompts.list.some(({ id }) => id === shown.id);
    const save = (entry: QuickPrompt) => {
      prompts.save(entry);
      showList();
    };
    // onLeave gets the bare prompts.save and not save, because the user is already on the way
    // elsewhere: after the close button the chips should stay, and showList would put the list in
    // their place.
    return (
      <PromptPanel title={isKnown ? '编辑快捷方式' : '新增快捷方式'} onBack={showList} onClose={close}>
        <PromptForm entry={shown} onSave={save} onCancel={showList} onLeave={prompts.save} />
      </PromptPanel>
    );
  }
  return (
    <Box sx={rowSx}>
      {prompts.list.map(({ id, label, prompt }) => (
        <Tooltip key={id} describeChild title={prompt}>
          <Chip clickable label={label} onClick={() => onSelect(prompt)} />
        </Tooltip>
      ))}
      {prompts.list.length === 0 && (
        <Button size="small" onClick={add}>
          添加快捷方式
        </Button>
      )}
      <Box sx={{ display: 'flex' }}>
        <CompactIconButton title="新增 Prompt 快捷方式" onClick={add}>
          <PlusIcon />
        </CompactIconButton>
        <CompactIconButton title="管理快捷方式" aria-label="管理 Prompt 快捷方式" onClick={showList}>
          <SlidersIcon />
        </CompactIconButton>
      </Box>
    </Box>
  );
}

const rowSx = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  justifyContent: 'center',
  gap: '6px',
  width: '100%',
  maxWidth: '520px',
} as const;
