import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { useStore } from '../../store/useStore';
import { openTrashSettings } from './openTrashSettings';

/** Tells how much lies in the trash and how long, and leads to where that is settled. */
export function TrashSettingsButton() {
  const count = useStore((state) => state.trashNotes.length);
  const days = useStore((state) => state.trashPolicy?.days ?? 0);
  return (
    <Tooltip title="回收站设置">
      <Button size="small" color="inherit" onClick={openTrashSettings} sx={{ color: 'text.secondary' }}>
        {count > 0 && `${count} 篇 · `}
        {days > 0 ? `删除 ${days} 天后自动清除` : '不自动清除'}
      </Button>
    </Tooltip>
  );
}
