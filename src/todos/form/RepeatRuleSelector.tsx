/*
 * Shows a rule in words on a button, which opens a popover with the panel. What is changed there
 * reaches the owner at once, so closing the popover needs no confirmation. Escape takes the
 * changes back by reporting the values noted at opening.
 */
import Box from '@mui/material/Box';
import { useState } from 'react';
import { ChevronDownIcon } from '../../icons/controlIcons';
import { MenuRowButton } from '../../ui/menus/MenuRowButton';
import { PickerPopover } from '../../ui/pickers/PickerPopover';
import { Caption } from './Caption';
import { RepeatIcon } from './formIcons';
import { RepeatRulePanel } from './RepeatRulePanel';
import { describeRepeatRule } from './repeatRule';
import type { RepeatRule, TodoFormValues } from './todoFormValues';

/** A rule can bring its date along. */
type Schedule = RepeatRule & Pick<TodoFormValues, 'due_date'>;

interface RepeatRuleSelectorProps {
  readonly value: Schedule;
  /**
   * The panel reports a rule; Escape reports the former rule with its due date.
   */
  readonly onChange: (change: RepeatRule | Schedule) => void;
  /** Without a caption. */
  readonly compact?: boolean;
}

/** Tells how a todo repeats, and opens the panel in which that is changed. */
export function RepeatRuleSelector({ value, onChange, compact = false }: RepeatRuleSelectorProps) {
  const [anchor, setAnchor] = useState<Element | null>(null);
  const [former, setFormer] = useState<Schedule>(value);
  const summary = describeRepeatRule(value);
  return (
    <Box sx={{ minWidth: 0 }}>
      {!compact && <Caption>重复设置</Caption>}
      <MenuRowButton
        aria-label="重复规则"
        aria-haspopup="dialog"
        title={summary}
        startIcon={<RepeatIcon />}
        endIcon={<ChevronDownIcon />}
        onClick={(event) => {
          const { repeat_type, repeat_interval, repeat_days, due_date } = value;
          setFormer({ repeat_type, repeat_interval, repeat_days, due_date });
          setAnchor(event.currentTarget);
        }}
        sx={({ custom }) => ({
          fontWeight: 500,
          color: value.repeat_type === 'none' ? 'text.secondary' : 'text.primary',
          backgroundColor: custom.surface.control,
          '&:hover': { backgroundColor: custom.surface.controlHover },
        })}
      >
        {summary}
      </MenuRowButton>
      <PickerPopover
        label="重复设置"
        anchorEl={anchor}
        onClose={(_event, reason) => {
          // A rule changed from 'none' to 'weekly' is 'none' again after Escape. Any other way of
          // closing keeps 'weekly'.
          if (reason === 'escapeKeyDown') onChange(former);
          setAnchor(null);
        }}
      >
        <RepeatRulePanel value={value} onChange={onChange} />
      </PickerPopover>
    </Box>
  );
}
