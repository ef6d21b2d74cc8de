/*
 * Edits a repeat rule that belongs to the owner. The types, the interval and the weekdays all get
 * the same value and onChange, and answer an input with a whole rule made by the helpers in
 * repeatRule. The interval is shown for every type but 'none', the weekdays for 'weekly' alone.
 * The one state kept here is whether the number field is empty at the moment.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import TextField from '@mui/material/TextField';
import { useState } from 'react';
import { pillButtonSx } from '../../theme/pillButton';
import { Caption } from './Caption';
import {
  changeRepeatRule,
  chosenWeekdays,
  MAX_INTERVAL,
  REPEAT_TYPES,
  readInterval,
  repeatUnit,
  toggleWeekday,
  WEEKDAYS,
} from './repeatRule';
import type { RepeatRule } from './todoFormValues';

export interface RepeatRulePanelProps {
  readonly value: RepeatRule;
  readonly onChange: (rule: RepeatRule) => void;
}

export function RepeatRulePanel(props: RepeatRulePanelProps) {
  const { repeat_type } = props.value;
  const isRepeating = repeat_type !== 'none';
  return (
    <Box sx={{ display: 'grid', gap: '14px', width: '274px', boxSizing: 'border-box', padding: '14px' }}>
      <Types {...props} />
      {isRepeating && <Interval {...props} />}
      {repeat_type === 'weekly' && <Weekdays {...props} />}
      {isRepeating && (
        <Box sx={{ fontSize: '12px', color: 'text.secondary' }}>任务完成后将自动创建下次重复任务</Box>
      )}
    </Box>
  );
}

function Types({ value, onChange }: RepeatRulePanelProps) {
  return (
    <div>
      <Caption>重复类型</Caption>
      <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: '6px' }}>
        {REPEAT_TYPES.map(({ type, label }) => (
          <ButtonBase
            key={type}
            aria-pressed={type === value.repeat_type}
            onClick={() => onChange(changeRepeatRule(value, { repeat_type: type }))}
            sx={choiceSx}
          >
            {label}
          </ButtonBase>
        ))}
      </Box>
    </div>
  );
}

function Interval({ value, onChange }: RepeatRulePanelProps) {
  // While one types the field may be empty, or the 1 that this stands for could never be replaced.
  const [isEmptied, setIsEmptied] = useState(false);
  // Clearing a 3 reports the interval that stands for an empty text, while the field stays empty.
  // Typing 5 then ends the emptiness and reports what readInterval makes of "5". A number input
  // also gives an empty text for what it can't parse, such as a lone minus.
  const type = (text: string) => {
    setIsEmptied(text === '');
    onChange(changeRepeatRule(value, { repeat_interval: readInterval(text) }));
  };
  // Leaving the field shows the rule's number again, and a rule without one shows 1.
  return (
    <div>
      <Caption>重复间隔</Caption>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', fontSize: '13px' }}>
        每
        <TextField
          type="number"
          size="small"
          value={isEmptied ? '' : (value.repeat_interval ?? 1)}
          onChange={(event) => type(event.target.value)}
          onBlur={() => setIsEmptied(false)}
          slotProps={{ htmlInput: { 'aria-label': '重复间隔', min: 1, max: MAX_INTERVAL } }}
          sx={{ width: '76px', '& .MuiInputBase-input': { padding: '5px 10px', fontSize: '13px' } }}
        />
        {repeatUnit(value)}
      </Box>
    </div>
  );
}

function Weekdays({ value, onChange }: RepeatRulePanelProps) {
  // Read from the rule at each render, so the pressed days and the hint below can't disagree. In
  // the array of styles the later entry wins, which makes these choices round.
  const chosen = chosenWeekdays(value);
  return (
    <div>
      <Caption>重复日期</Caption>
      <Box sx={{ display: 'flex', justifyContent: 'space-between' }}>
        {WEEKDAYS.map(({ day, name }) => (
          <ButtonBase
            key={day}
            title={`周${name}`}
            aria-label={`周${name}`}
            aria-pressed={chosen.includes(day)}
            onClick={() => onChange(toggleWeekday(value, day))}
            sx={[choiceSx, { width: '30px', borderRadius: '50%' }]}
          >
            {name}
          </ButtonBase>
        ))}
      </Box>
      {chosen.length === 0 && (
        <Box sx={{ marginTop: '6px', fontSize: '12px', color: 'warning.main' }}>请选择至少一天</Box>
      )}
    </div>
  );
}

/**
 * Shared by the types and the weekdays. The pill's styles are spread first, so that the height and
 * the pressed look given here win over them.
 */
function choiceSx(theme: Theme): CSSObject {
  const { main, contrastText } = theme.palette.primary;
  return {
    ...pillButtonSx(theme),
    height: '30px',
    '&[aria-pressed="true"]': { fontWeight: 600, color: contrastText, backgroundColor: main },
  };
}
