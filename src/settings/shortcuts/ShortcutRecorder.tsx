/*
 * Turns a click and the keys pressed after it into a combination for `onChange`; two buttons clear
 * it or restore the default. Focus and recording go together: the click focuses the field and
 * starts, and a blur stops. During a recording the keys and the error come from `useKeyRecording`,
 * otherwise from `value` and its validation. The value belongs to the parent, so a new combination
 * stays on show only if it is passed back in.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useEffect, useEffectEvent, useRef } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { RestoreIcon } from '../../icons/trashIcons';
import { accentTextColor } from '../../theme/accentTextColor';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { formatShortcutDisplay, validateShortcut } from '../../utils/shortcuts/keyTexts';
import { useKeyRecording } from './useKeyRecording';

interface ShortcutRecorderProps {
  readonly value?: string;
  /**
   * Without it, or when `value` already equals it, the restore button is disabled.
   */
  readonly defaultValue?: string;
  readonly onChange: (combination: string) => void;
  /**
   * Told on mount and when `value` changes, not when a combination is refused during a recording.
   */
  readonly onValidationChange?: (valid: boolean) => void;
  readonly disabled?: boolean;
  readonly label?: string;
  readonly placeholder?: string;
}

/** Shows a key combination, and records a new one after a click. */
export function ShortcutRecorder(props: ShortcutRecorderProps) {
  const {
    value = '',
    defaultValue = '',
    onChange,
    disabled = false,
    label = '快捷键',
    placeholder = '设置快捷键',
  } = props;
  const field = useRef<HTMLButtonElement>(null);
  // The recording has already ended when this runs. The blur takes the focus off the button, so
  // that a later Enter or Space doesn't start another one; the `stop` it sets off changes nothing
  // more.
  const { recording, start, stop } = useKeyRecording((combination) => {
    onChange(combination);
    field.current?.blur();
  });
  const valueError = useValueError(value, props.onValidationChange);
  // A recording without an error also hides that of the stored value, which is about to be
  // replaced.
  const error = recording ? recording.error : valueError;
  const display = formatShortcutDisplay(value);
  // Right after the start `recording.keys` is empty but not nullish, so the prompt shows instead
  // of the old keys. Otherwise "Ctrl+T" is split into Ctrl and T, and the empty piece that an
  // empty text yields is dropped.
  const keys =
    recording?.keys ??
    display
      .split('+')
      .map((key) => key.trim())
      .filter(Boolean);
  // Serves both buttons, whose values skip the validation of a recording.
  const choose = (combination: string) => {
    stop();
    onChange(combination);
  };

  return (
    <Box sx={{ display: 'grid', justifyItems: 'end', gap: '4px' }}>
      <Box sx={{ display: 'grid', gridTemplateColumns: 'auto 26px 26px', alignItems: 'center', gap: '4px' }}>
        <Tooltip describeChild placement="left" title={tooltipOf(disabled, Boolean(recording))}>
          <Box sx={{ display: 'flex' }}>
            <ButtonBase
              ref={field}
              disableRipple
              disabled={disabled}
              aria-label={`${label}：${display || '未设置'}`}
              aria-pressed={Boolean(recording)}
              onClick={({ currentTarget }) => {
                currentTarget.focus(); // It records until it is left.
                // A second click during a recording empties the keys and the error, but the
                // capture goes on undisturbed: its effect depends on whether there is a recording,
                // not on which.
                start();
              }}
              onBlur={stop}
              sx={fieldSx}
            >
              {keys.map((key) => (
                <kbd key={key}>{key}</kbd>
              ))}
              {keys.length === 0 && (recording ? '请按下组合键…' : placeholder)}
            </ButtonBase>
          </Box>
        </Tooltip>
        {!disabled && (
          <>
            <CompactIconButton
              title="清除快捷键"
              aria-label={`清除${label}`}
              disabled={!value}
              onClick={() => choose('')}
            >
              <CloseIcon />
            </CompactIconButton>
            <CompactIconButton
              title="恢复默认快捷键"
              aria-label={`恢复${label}默认值`}
              disabled={!defaultValue || value === defaultValue}
              onClick={() => choose(defaultValue)}
            >
              <RestoreIcon />
            </CompactIconButton>
          </>
        )}
      </Box>
      {error && (
        <Typography role="alert" variant="caption" color="error">
          {error}
        </Typography>
      )}
    </Box>
  );
}

function useValueError(value: string, onValidationChange?: (valid: boolean) => void): string | undefined {
  const validity = validateShortcut(value);
  // As an effect event it sees the latest callback without being a dependency, so a parent that
  // passes a new function on each render causes no further report. An empty value is reported as
  // valid, since having no key is allowed.
  const tell = useEffectEvent((told: string) => onValidationChange?.(!told || validity.valid));
  useEffect(() => {
    tell(value);
  }, [value]);
  return value && !validity.valid ? validity.error : undefined;
}

/**
 * Disabled goes before recording, as it tells why a click does nothing.
 */
function tooltipOf(disabled: boolean, isRecording: boolean): string {
  if (disabled) return '由编辑器内置';
  return isRecording ? 'Esc 取消' : '点击后按下新的快捷键';
}

/**
 * The look of a recording hangs on `aria-pressed`, so what is seen and what a screen reader is
 * told can't drift apart. The border is transparent rather than absent, so that colouring it moves
 * nothing.
 */
function fieldSx(theme: Theme): CSSObject {
  const { palette, typography } = theme;
  return {
    justifyContent: 'flex-end',
    gap: '4px',
    minWidth: '140px',
    height: '32px',
    padding: '0 6px',
    border: '1px solid transparent',
    borderRadius: '8px',
    fontFamily: typography.fontFamily,
    fontSize: '12px',
    color: palette.text.secondary,
    '&:hover': { backgroundColor: palette.action.hover },
    '&.Mui-focusVisible': { borderColor: palette.primary.main },
    '&.Mui-disabled': { opacity: 0.55 },
    '&[aria-pressed="true"]': {
      color: accentTextColor(theme),
      borderColor: palette.primary.main,
      backgroundColor: alpha(palette.primary.main, 0.08),
    },
    '& kbd': {
      minWidth: '22px',
      padding: '0 6px',
      font: 'inherit',
      lineHeight: '20px',
      color: palette.text.primary,
      border: `1px solid ${palette.divider}`,
      borderRadius: '5px',
      backgroundColor: alpha(palette.text.primary, 0.04),
    },
  };
}
