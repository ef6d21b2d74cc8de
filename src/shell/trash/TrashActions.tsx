/*
 * Offers two buttons that act on the store's trashNotes and not on the filtered list. Restoring
 * hands over the notes themselves, emptying just their number; both are disabled while there are
 * none, which is also the state before the trash has loaded.
 */
import Button from '@mui/material/Button';
import { DeleteForeverIcon, RestoreIcon } from '../../icons/trashIcons';
import { useStore } from '../../store/useStore';
import { useTrashActions } from './useTrashActions';

/** Work on the whole trash, whatever its search shows. */
export function TrashActions() {
  const notes = useStore((state) => state.trashNotes);
  const { restoreAll, empty } = useTrashActions();
  const isEmpty = notes.length === 0;
  return (
    <>
      <Button
        variant="outlined"
        color="inherit"
        disabled={isEmpty}
        startIcon={<RestoreIcon />}
        onClick={() => restoreAll(notes)}
      >
        全部恢复
      </Button>
      <Button
        color="error"
        disabled={isEmpty}
        startIcon={<DeleteForeverIcon />}
        onClick={() => empty(notes.length)}
      >
        清空回收站
      </Button>
    </>
  );
}
