/*
 * Lets the user choose how long deleted notes are kept, and shows how many are in the trash now. A
 * choice first passes `askToDelete`, then goes to the store, and ends in a notification. The
 * select shows the store's value, so a declined choice leaves the old period in place.
 */
import Typography from '@mui/material/Typography';
import { useEffect } from 'react';
import type { TrashRetentionDays } from '../../../common/types/notes/trash';
import { countExpiredNotesApi } from '../../api/notes';
import { useStore } from '../../store/useStore';
import { confirmAction, notifyError, notifyFailure, notifySuccess } from '../../ui/notify/notify';
import { sectionCaptionSx } from '../../ui/styles/settings';
import { SelectRow } from '../shared/choiceRows';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';

const TRASH_RETENTION_OPTIONS = [
  { value: 7, label: '7 天后' },
  { value: 14, label: '14 天后' },
  { value: 30, label: '30 天后' },
  { value: 60, label: '60 天后' },
  { value: 90, label: '90 天后' },
  { value: 0, label: '永不自动清除' },
] as const;

/** How long deleted notes stay in the trash. */
export function TrashRetentionSettings() {
  // Shows 30 as long as the store has no policy. `??` rather than `||` matters, as 0 is a real
  // choice: never clear.
  const days = useStore((state) => state.trashPolicy?.days ?? 30);
  const count = useStore((state) => state.trashNotes.length);
  useEffect(() => void useStore.getState().loadTrash(), []);
  return (
    <>
      <SettingsSectionLabel>回收站</SettingsSectionLabel>
      <Typography variant="caption" sx={sectionCaptionSx}>
        {`删除的笔记先进入回收站，超过保留时间后自动永久删除。回收站里现在有 ${count} 篇笔记。`}
      </Typography>
      <SelectRow
        primary="自动清除"
        secondary="从删除那天开始计算；更新前就在回收站里的笔记，从开启这个功能时开始计算"
        label="回收站自动清除时间"
        options={TRASH_RETENTION_OPTIONS}
        value={days}
        onChange={saveRetention}
      />
    </>
  );
}

async function saveRetention(days: TrashRetentionDays): Promise<void> {
  // False means that the user declined or the count failed. Either way nothing is saved.
  if (!(await askToDelete(days))) return;
  const result = await useStore.getState().setTrashRetention(days);
  if (!result.success) notifyError(result.error || '保存失败');
  else notifySuccess(result.purged > 0 ? `已保存，清除了 ${result.purged} 篇过期的笔记` : '已保存');
}

/** A shorter period deletes at once what has been in the trash for longer. */
async function askToDelete(days: TrashRetentionDays): Promise<boolean> {
  try {
    // With no expired notes the change deletes nothing at once, so there is no question.
    const count = await countExpiredNotesApi(days);
    if (count === 0) return true;
    return await confirmAction({
      title: '永久删除',
      message: `回收站里有 ${count} 篇笔记已经放了超过 ${days} 天，现在就会被彻底删除，无法恢复。`,
      confirmText: '永久删除',
      danger: true,
    });
  } catch (error) {
    // Reported here, so that `saveRetention` can stop without a message. A failed count must not
    // pass as zero, or notes could be deleted without a question.
    notifyFailure(error, '保存失败');
    return false;
  }
}
