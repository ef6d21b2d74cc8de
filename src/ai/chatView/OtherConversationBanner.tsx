/*
 * Draws a status bar for a conversation given by its id, with one button to switch there and one
 * to stop its reply. Titles are looked up in the store, so the bar follows their changes;
 * switching is a store action, while stopping is left to the parent.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { useStore } from '../../store/useStore';
import { findNoteById } from '../../utils/notes/noteLookup';

interface BannerProps {
  readonly conversationId: string;
  readonly onStop: (conversationId: string) => void;
}

/** Tells of a reply that grows in another conversation. */
export const OtherConversationBanner = memo(function OtherConversationBanner({
  conversationId,
  onStop,
}: BannerProps) {
  const conversation = useStore((state) => state.aiConversations.find(({ id }) => id === conversationId));
  // Stays undefined without a conversation or its note, and then drops out of the line of titles.
  const noteTitle = useStore(({ notes }) => findNoteById(notes, conversation?.noteId)?.title);
  const switchTo = useStore((state) => state.aiSwitchConv);
  // Nothing is drawn for an id that isn't in the list. The hooks above must run before this
  // return.
  if (!conversation) return null;
  // An untitled conversation on a note called 'Plan' reads 'Plan · 新对话', and without a note just
  // '新对话'. minWidth 0 lets a long title shrink to an ellipsis instead of pushing the buttons out.
  return (
    <Box role="status" sx={bannerSx}>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography sx={{ fontSize: '13px', fontWeight: 700 }}>另一个对话仍在生成</Typography>
        <Typography noWrap sx={{ fontSize: '12px', color: 'text.secondary' }}>
          {[noteTitle, conversation.title || '新对话'].filter(Boolean).join(' · ')}
        </Typography>
      </Box>
      <Button size="small" onClick={() => switchTo(conversationId)}>
        切回查看
      </Button>
      <Button size="small" color="error" onClick={() => onStop(conversationId)}>
        停止
      </Button>
    </Box>
  );
});

const bannerSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '4px',
  padding: '8px 8px 8px 14px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '12px',
} as const;
