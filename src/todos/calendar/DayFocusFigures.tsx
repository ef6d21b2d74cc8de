import Box from '@mui/material/Box';
import { type DayFocus, formatFocusShort } from './focusTimes';

export function DayFocusFigures({ focusTimeSeconds, todosTotal, todosCompleted }: DayFocus) {
  // Number and unit come apart so the number alone can be large: 5400 seconds give 1.5 and 小时.
  const { value, unit } = formatFocusShort(focusTimeSeconds);
  const isAllDone = todosCompleted === todosTotal;
  return (
    <Box
      className="day-content"
      sx={{ padding: '4px 0 0 6px', fontSize: '11.5px', whiteSpace: 'nowrap', color: 'text.secondary' }}
    >
      {focusTimeSeconds > 0 && (
        <div>
          <Box component="span" sx={valueSx}>
            {value}
          </Box>
          {unit}
        </div>
      )}
      {todosTotal > 0 && (
        <Box sx={{ color: isAllDone ? 'success.main' : undefined }}>
          {`${isAllDone ? '✓ ' : ''}完成 ${todosCompleted}/${todosTotal}`}
        </Box>
      )}
    </Box>
  );
}

const valueSx = {
  marginRight: '3px',
  fontSize: '22px',
  fontWeight: 650,
  lineHeight: 1.2,
  color: 'text.primary',
} as const;
