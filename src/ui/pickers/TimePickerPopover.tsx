/*
 * Lets somebody enter an hour and a minute, by typing, by the arrows or from a row of quick times,
 * and hands the result to the owner as HH:MM. Clock holds the time as a draft; it goes out through
 * choose, on Enter, on the confirm button, or on a click outside after a change. Each ClockPart is
 * one number field that reports its value first and then the raw digits. From those digits Clock
 * decides when to move on from the hour to the minutes, and whether digits typed across both
 * fields make up a different time.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import OutlinedInput from '@mui/material/OutlinedInput';
import Typography from '@mui/material/Typography';
import { type KeyboardEvent, type Ref, useId, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { pillButtonSx } from '../../theme/pillButton';
import { twoDigits } from '../../utils/time/clockTexts';
import { PickerPopover, type PickerProps } from './PickerPopover';
import {
  isWholeHour,
  LATEST,
  readPart,
  readRunOn,
  readTimeValue,
  readWholeTime,
  type TimeOfDay,
  writeTimeValue,
} from './timeValue';

/**
 * Only a proposal while there is no value: confirming takes it, but a click outside without any
 * change leaves the value empty.
 */
const FIRST_TIME = '09:00';
const QUICK_TIMES = ['09:00', '12:00', '14:00', '18:00'];

/** Hour and minute, hanging from a button. */
export function TimePickerPopover(props: PickerProps) {
  // The key starts a new Clock when the value changes, and a null anchor removes it, so no draft
  // outlives either.
  return props.anchorEl && <Clock key={props.value} {...props} />;
}

function Clock({ value, onChange, onClose, anchorEl }: PickerProps) {
  // Undefined until something is entered, which is how a click outside tells a draft from an
  // untouched proposal.
  const [entered, setTime] = useState<TimeOfDay>();
  const time = entered ?? readTimeValue(value || FIRST_TIME);
  const text = writeTimeValue(time);
  const minutes = useRef<HTMLInputElement>(null);
  const goToMinutes = () => minutes.current?.focus();
  /** The digits of an hour that led on to the minutes, with those that have followed. */
  const run = useRef('');
  const endRun = () => {
    run.current = '';
  };
  /** The hour was whole, and the next key is the first in the minutes. */
  const isSentOn = useRef(false);
  const choose = (next: string) => {
    onChange(next);
    onClose();
  };
  // Keys pressed in either field bubble up to here. A digit's keydown clears isSentOn before its
  // change event may set it, so the flag lasts for exactly one further key.
  const answerKey = (event: KeyboardEvent) => {
    const isKnownWay = isSentOn.current && event.key === 'Tab' && !event.shiftKey;
    isSentOn.current = false;
    if (isKnownWay) {
      event.preventDefault(); // It would lead out of the minutes, to which it was meant to lead.
      endRun();
      return;
    }
    // On a button, Enter has to stay a press of that button.
    if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
    event.preventDefault();
    choose(text);
  };

  return (
    <PickerPopover
      anchorEl={anchorEl}
      onClose={(_event, reason) => (entered && reason === 'backdropClick' ? choose(text) : onClose())}
      label="选择时间"
    >
      <Box onKeyDown={answerKey} sx={{ width: '264px', padding: '14px 14px 10px' }}>
        <Typography sx={{ marginBottom: '10px', fontSize: '14px', fontWeight: 600 }}>选择时间</Typography>
        <Box sx={{ display: 'flex', alignItems: 'baseline', gap: '8px' }}>
          <ClockPart
            caption="时"
            value={time.hour}
            latest={LATEST.hour}
            step={1}
            autoFocus
            onChange={(hour) => setTime({ ...time, hour })}
            onType={(digits) => {
              // Meant for a whole time in one go: "0930" has just been reported as hour 23, the
              // nearest in range, and this replaces it with 09:30 in the same update.
              const whole = readWholeTime(digits);
              if (whole) setTime(whole);
              // Just a two-digit hour can be read anew later. After "3" the run stays empty, and
              // the minutes are taken as they are typed.
              run.current = digits.length === 2 ? digits : '';
              isSentOn.current = isWholeHour(digits);
              if (isSentOn.current) goToMinutes();
              return false;
            }}
            onSeparator={() => {
              // A separator settles the hour: after "13:" a 0 is minute 0, and not the end of
              // 1:30.
              endRun();
              goToMinutes();
            }}
          />
          <Box component="span" sx={{ fontWeight: 600, color: 'text.secondary' }}>
            :
          </Box>
          <ClockPart
            caption="分"
            value={time.minute}
            latest={LATEST.minute}
            step={5}
            onChange={(minute) => setTime({ ...time, minute })}
            onType={(digits) => {
              // After "13" in the hour, a 0 here makes "130", so both fields turn to 01:30. One
              // more 0 makes "1300", and they turn to 13:00. After "17" a 5 can't do this, as 1:75
              // is no time, so it stays 17:05.
              const digitsSoFar = run.current + digits;
              // A single digit means that it replaced the selected content; a longer text is
              // ordinary typing and ends the run.
              const whole = run.current && digits.length === 1 ? readRunOn(digitsSoFar) : undefined;
              run.current = whole ? digitsSoFar : '';
              if (whole) setTime(whole);
              return whole !== undefined;
            }}
            onSeparator={endRun}
            inputRef={minutes}
          />
        </Box>
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(4, 1fr)', gap: '6px', marginTop: '10px' }}>
          {QUICK_TIMES.map((quick) => (
            <Button
              key={quick}
              aria-pressed={quick === text}
              onClick={() => setTime(readTimeValue(quick))}
              sx={[(theme) => pillButtonSx(theme, quick === text), { minWidth: 0, padding: 0 }]}
            >
              {quick}
            </Button>
          ))}
        </Box>
        <Divider sx={{ margin: '12px 0 8px' }} />
        <Box sx={{ display: 'flex', justifyContent: 'space-between' }}>
          <Button size="small" onClick={() => choose('')} sx={{ color: 'text.secondary' }}>
            清除
          </Button>
          <Button size="small" onClick={() => choose(text)}>
            确定
          </Button>
        </Box>
      </Box>
    </PickerPopover>
  );
}

interface ClockPartProps {
  readonly caption: string;
  readonly value: number;
  readonly latest: number;
  /**
   * What the arrows add. A typed 7 is still taken where the step is 5.
   */
  readonly step: number;
  readonly autoFocus?: boolean;
  readonly onChange: (value: number) => void;
  /**
   * After `onChange`, for what came by the keyboard or was pasted, and not by the field's arrows. Answers whether the
   * field shows another value now, which the next digit replaces.
   */
  readonly onType: (digits: string) => boolean;
  readonly onSeparator: () => void;
  readonly inputRef?: Ref<HTMLInputElement>;
}

/**
 * Full-width forms count as well, as a Chinese input method may produce them.
 */
const SEPARATORS = [':', '：', '.', '。'];

function ClockPart({
  caption,
  value,
  latest,
  step,
  autoFocus,
  onChange,
  onType,
  onSeparator,
  inputRef,
}: ClockPartProps) {
  const id = useId();
  /** Stays as it is while somebody types: an added 0 would be in the way of the next digit. */
  const [typed, setTyped] = useState<string>();
  return (
    <Box sx={{ flex: 1, textAlign: 'center' }}>
      <OutlinedInput
        id={id}
        type="number"
        size="small"
        fullWidth
        autoFocus={autoFocus}
        inputRef={inputRef}
        value={typed ?? twoDigits(value)}
        onChange={({ target, nativeEvent }) => {
          const digits = target.value;
          // Above the limit the typed text gives way to the value: "75" in the minutes turns into
          // 59, while "7" stays "7" until the field is left.
          setTyped(Number(digits) > latest ? undefined : digits);
          // Has to come before onType, whose whole time must win over this single part.
          onChange(readPart(digits, latest));
          if (!(nativeEvent instanceof InputEvent) || !onType(digits)) return;
          // The new value must be in the field before it is selected; a later write by React could
          // drop the selection, and the next digit would be added instead of replacing it.
          flushSync(() => setTyped(undefined));
          target.select();
        }}
        onKeyDown={(event) => {
          if (!SEPARATORS.includes(event.key)) return;
          event.preventDefault();
          onSeparator();
        }}
        onFocus={({ target }) => target.select()}
        onBlur={() => setTyped(undefined)}
        slotProps={{ input: { min: 0, max: latest, step } }}
        sx={{ fontSize: '15px', fontWeight: 600, '& input': { textAlign: 'center', paddingRight: 0 } }}
      />
      <Typography component="label" htmlFor={id} sx={{ fontSize: '11px', color: 'text.secondary' }}>
        {caption}
      </Typography>
    </Box>
  );
}
