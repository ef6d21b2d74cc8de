/*
 * A small form that changes when a note was created. It holds the date and the time as two local
 * strings, joins them into one moment on saving, and sends that moment to the store in UTC. It
 * closes only after the store reports success, so a refused or failed save leaves the input in
 * place.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { format, isValid, parseISO } from 'date-fns';
import { useState } from 'react';
import { useStore } from '../../store/useStore';
import { notifyError, notifySuccess } from '../../ui/notify/notify';
import { DueDateTimeField } from '../../ui/pickers/DueDateTimeField';
import { writeDateValue } from '../../ui/pickers/dateValue';
import { formatFullDateTime } from './noteInfo';

interface CreationTimeFormProps {
  readonly noteId: number;
  readonly created: Date;
  readonly onClose: () => void;
}

/** Moves a note to another day and time. The user reads and writes local time. */
export function CreationTimeForm({ noteId, created, onClose }: CreationTimeFormProps) {
  const [date, setDate] = useState(() => writeDateValue(created));
  // Seconds are dropped here, so saving a time of 09:07:42 unchanged stores 09:07:00.
  const [time, setTime] = useState(() => format(created, 'HH:mm'));

  const save = async () => {
    // Without an offset, parseISO reads local time: 2025-03-05 and 09:07 in Shanghai are stored as
    // 2025-03-05T01:07:00.000Z. An empty time means midnight; an empty date gives an invalid
    // moment, which the next check refuses.
    const moment = parseISO(`${date}T${time || '00:00'}:00`);
    if (!isValid(moment)) return notifyError('日期或时间不正确');
    // The present moment itself is allowed; just a later one is refused.
    if (moment.getTime() > Date.now()) return notifyError('创建时间不能晚于现在');
    const answer = await useStore.getState().updateNote(noteId, { created_at: moment.toISOString() });
    if (!answer.success) return notifyError(answer.error || '修改失败');
    onClose();
    notifySuccess(`创建时间已改为 ${formatFullDateTime(moment)}`);
  };

  return (
    <Box sx={formSx}>
      <Typography variant="caption" sx={{ fontWeight: 600 }}>
        修改创建时间
      </Typography>
      <DueDateTimeField
        dense
        clearable={false}
        dateLabel="日期"
        timeLabel="时间"
        dateValue={date}
        timeValue={time}
        onDateChange={setDate}
        onTimeChange={setTime}
        sx={{ '@media (max-width: 400px)': { gridTemplateColumns: '1fr' } }}
      />
      <Typography variant="caption" color="textSecondary">
        也可以在日历的笔记视图里，把笔记拖到另一天
      </Typography>
      <Box sx={{ display: 'flex', justifyContent: 'flex-end', gap: '6px' }}>
        <Button size="small" color="inherit" onClick={onClose}>
          取消
        </Button>
        <Button size="small" variant="contained" disabled={!date} onClick={save}>
          保存
        </Button>
      </Box>
    </Box>
  );
}

const formSx = {
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  gap: '8px',
  margin: '2px 4px 6px 0',
  padding: '10px',
  borderRadius: '10px',
  backgroundColor: 'action.hover',
} as const;
