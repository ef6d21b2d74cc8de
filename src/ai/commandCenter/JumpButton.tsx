/*
 * Shows a round button over the messages while the reader is away from their end, and glides back
 * there on a click. Both facts it needs come from the follower's own store.
 */
import IconButton from '@mui/material/IconButton';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useStore } from 'zustand';
import { ArrowDownIcon } from '../../icons/assistantIcons';
import type { FollowEnd } from '../messages/FollowEnd';

/** Leads back to the end of the conversation, and shows with a dot that something has come. */
export function JumpButton({ follower }: { readonly follower: FollowEnd }) {
  const isAtEnd = useStore(follower.store, (state) => state.isAtEnd);
  const hasNews = useStore(follower.store, (state) => state.hasNews);
  // Stands below both hooks, which have to run on each draw.
  if (isAtEnd) return null;
  return (
    <IconButton
      aria-label={hasNews ? '有新内容，回到底部' : '回到底部'}
      onClick={follower.glideToEnd}
      sx={buttonSx}
    >
      <ArrowDownIcon sx={{ fontSize: '16px' }} />
      {hasNews && <i />}
    </IconButton>
  );
}

/**
 * The background is set for hovering too, or the messages beneath would show through the button's
 * usual translucent hover colour.
 */
const buttonSx = ({ palette, custom: { surface } }: Theme): CSSObject => ({
  position: 'absolute',
  right: '14px',
  bottom: '8px',
  width: '32px',
  height: '32px',
  border: `1px solid ${surface.strongBorder}`,
  borderRadius: '50%',
  '&, &:hover': { backgroundColor: palette.background.paper, boxShadow: surface.shadowSoft },
  '& i': {
    position: 'absolute',
    top: 0,
    right: 0,
    width: '8px',
    height: '8px',
    borderRadius: '50%',
    backgroundColor: palette.primary.main,
  },
});
