/*
 * Draws the strip above a trashed note, with its state on the left and the buttons to restore or
 * destroy it on the right. The remaining days come from the note and the store's policy, and both
 * buttons pass the note on to useTrashActions.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { PageNote } from '../../../common/types/notes/note';
import { DeleteForeverIcon, RestoreIcon, TrashIcon } from '../../icons/trashIcons';
import { useStore } from '../../store/useStore';
import { trashDaysLabel, trashDaysLeft, trashDeletedLabel } from './trashCountdown';
import { useTrashActions } from './useTrashActions';

/** Says why the note can only be read, how long it stays, and what can be done about it. */
export function TrashBanner({ note }: { readonly note: PageNote }) {
  const { restore, destroy } = useTrashActions();
  const policy = useStore((state) => state.trashPolicy);
  const daysLeft = trashDaysLeft(note, policy);
  // An array, so that without a countdown the part drops out of the join and leaves no stray
  // separator. The label's short '清除' is spelled out here, since the banner has room to say that
  // the deletion is automatic and permanent.
  const fate = daysLeft === null ? [] : [trashDaysLabel(daysLeft).replace('清除', '自动永久删除')];

  return (
    <Box sx={bannerSx}>
      <TrashIcon sx={{ color: 'warning.main' }} />
      <Box sx={{ flex: '1 1 240px', minWidth: 0 }}>
        <Typography sx={{ fontSize: '0.9rem', fontWeight: 600 }}>这篇笔记在回收站中</Typography>
        <Typography variant="caption" color="textSecondary">
          {[trashDeletedLabel(note), ...fate, '恢复后才能编辑'].join(' · ')}
        </Typography>
      </Box>
      <Button size="small" variant="contained" startIcon={<RestoreIcon />} onClick={() => restore(note)}>
        恢复
      </Button>
      <Button size="small" color="error" startIcon={<DeleteForeverIcon />} onClick={() => destroy(note)}>
        永久删除
      </Button>
    </Box>
  );
}

/**
 * Passed to sx as a function, which MUI calls with the theme, so the tint follows the colour mode.
 */
function bannerSx({ palette }: Theme): CSSObject {
  return {
    flex: 'none',
    display: 'flex',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: '8px 12px',
    padding: '12px 20px',
    backgroundColor: alpha(palette.warning.main, palette.mode === 'dark' ? 0.12 : 0.08),
    borderBottom: `1px solid ${palette.divider}`,
  };
}
