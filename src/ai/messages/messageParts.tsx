/*
 * Holds the pieces that chat messages are put together from: avatars, the bubble, attached
 * pictures and the list of action cards. Each piece gets the message or plain values through props
 * and draws nothing of its own when there is nothing to show, as with pictures and cards. The one
 * piece with state is the card list, which remembers measured heights so that cards below do not
 * move under the pointer.
 */
import Box from '@mui/material/Box';
import { alpha, styled } from '@mui/material/styles';
import { type PointerEvent, type ReactNode, useState } from 'react';
import { toPageAddress } from '../../../common/addresses';
import { getMessagePendingActions, isWaiting } from '../../../common/chat/cards';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { ActionCard } from '../cards/ActionCard';
import type { CardHandlers } from '../cards/cardProps';
import { ToolAvatar } from '../motion/ToolAvatar';
import { pictureAddresses } from './shownContent';

/** What both forms of a message are drawn from. All of it must keep its identity while a reply grows. */
export interface MessageProps {
  readonly message: DisplayMessage;
  readonly userAvatar: string;
  /**
   * Ids of the actions in progress; a card is shown as executing when its `actionId` is in here.
   */
  readonly executingActionIds: ReadonlySet<string>;
  /**
   * Spread onto each card as props after the others, so a handler named like one of those would
   * replace it.
   */
  readonly cardHandlers: CardHandlers;
  readonly onUndoMemory: (message: DisplayMessage) => Promise<void>;
}

/**
 * Both in px, for the width and the height alike.
 */
export const AVATAR_SIZE = { row: 32, compact: 24 } as const;

/**
 * The size comes from the inline style of each use, and a picture inside inherits width, height
 * and rounding from it.
 */
const Circle = styled('div')(({ theme: { palette } }) => ({
  flex: 'none',
  display: 'grid',
  placeItems: 'center',
  borderRadius: '50%',
  fontSize: '11px',
  color: palette.iconAccent,
  backgroundColor: alpha(palette.primary.main, palette.mode === 'dark' ? 0.2 : 0.1),
  '&[data-role="user"]': { color: palette.primary.contrastText, backgroundColor: palette.primary.main },
  '& img': { width: 'inherit', height: 'inherit', borderRadius: 'inherit', objectFit: 'cover' },
}));

interface AssistantAvatarProps {
  readonly compact?: boolean;
  /** Undefined while the assistant rests, null while it works without a tool. */
  readonly tool?: string | null;
}

/**
 * The test is for undefined and not for a falsy value: null still has to reach `ToolAvatar`, since
 * it means work without a tool.
 */
export function AssistantAvatar({ compact = false, tool }: AssistantAvatarProps) {
  const size = compact ? AVATAR_SIZE.compact : AVATAR_SIZE.row;
  const iconSize = compact ? 14 : 18;
  return (
    <Circle aria-hidden style={{ width: size, height: size }}>
      {tool === undefined ? (
        <ZezarSparkleIcon style={{ fontSize: iconSize }} />
      ) : (
        <ToolAvatar activeTool={tool} iconSize={iconSize} />
      )}
    </Circle>
  );
}

/**
 * The children stand in when `picture` is empty, so no image without an address is drawn.
 */
export function UserAvatar(props: {
  readonly size: number;
  readonly picture: string;
  readonly children: ReactNode;
}) {
  const { size, picture, children } = props;
  return (
    <Circle aria-hidden data-role="user" style={{ width: size, height: size }}>
      {picture ? <img src={toPageAddress(picture)} alt="" /> : children}
    </Circle>
  );
}

/** Takes its side from `data-role`. */
export const Bubble = styled('div')(({ theme: { palette, custom } }) => ({
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  gap: '8px',
  minWidth: 0,
  maxWidth: '100%',
  padding: '8px 13px',
  borderRadius: '14px 14px 14px 4px',
  backgroundColor: custom.surface.hover,
  userSelect: 'text',
  '&[data-role="user"]': {
    borderRadius: '14px 14px 4px 14px',
    color: palette.primary.contrastText,
    backgroundColor: palette.primary.main,
    '& ::selection': { backgroundColor: alpha(palette.primary.contrastText, 0.32) },
    '& blockquote': { borderColor: 'currentColor' },
  },
}));

/**
 * The `size` limits both sides in px without enlarging a small picture. The index serves as key
 * because one message may hold the same address twice.
 */
export function MessagePictures({
  message,
  size,
}: {
  readonly message: DisplayMessage;
  readonly size: number;
}) {
  const addresses = pictureAddresses(message);
  if (addresses.length === 0) return null;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-start', gap: '6px', paddingY: '4px' }}>
      {addresses.map((address, index) => (
        <img
          key={index}
          src={toPageAddress(address)}
          alt="图片"
          style={{ maxWidth: size, maxHeight: size, borderRadius: 8, objectFit: 'cover' }}
        />
      ))}
    </Box>
  );
}

type MessageCardsProps = Pick<MessageProps, 'message' | 'executingActionIds' | 'cardHandlers'> & {
  readonly compact?: boolean;
};

/** While others wait, an answered card shrinks only once the pointer has left the reply: another yes would come under it. */
export function MessageCards({ message, executingActionIds, cardHandlers, compact }: MessageCardsProps) {
  // Heights of the places in card order, in px. Empty means that nothing is held, as each lookup
  // then gives undefined.
  const [heights, setHeights] = useState<readonly number[]>([]);
  const cards = getMessagePendingActions(message);
  if (cards.length === 0) return null;
  // Once no card waits for an answer, the held heights no longer apply, even if the pointer is
  // still over the reply.
  const isAsking = cards.some(isWaiting);
  // Runs in the capture phase of the press, so the heights are taken before the click can answer a
  // card and shrink it. With cards of 120 and 90 px, answering the first leaves its place at 120,
  // and the second stays where it was.
  const keepPlaces = ({ currentTarget }: PointerEvent) => {
    setHeights(Array.from(currentTarget.children, (place) => place.getBoundingClientRect().height));
    // Climbs to the direct child of the `data-messages` element, so that moving from the cards to
    // the text of the same reply does not release the heights. The listener removes itself after
    // one call.
    const reply = currentTarget.closest('[data-messages] > *');
    reply?.addEventListener('pointerleave', () => setHeights([]), { once: true });
  };
  // The places must be the direct children of the list, one per card in the same order, because
  // the heights are matched by index.
  return (
    <CardList onPointerDownCapture={keepPlaces}>
      {cards.map((action, index) => (
        <div key={action.actionId} style={{ minHeight: isAsking ? heights[index] : undefined }}>
          <ActionCard
            action={action}
            cards={cards}
            executing={executingActionIds.has(action.actionId)}
            compact={compact}
            {...cardHandlers}
          />
        </div>
      ))}
    </CardList>
  );
}

/**
 * Aligning to the start keeps a shrunken card at the top of its held place instead of stretching
 * it. The gap is taken from the parent.
 */
const CardList = styled('div')({
  '&, & > div': {
    display: 'grid',
    gridTemplateColumns: 'minmax(0, 1fr)',
    alignItems: 'start',
    maxWidth: '100%',
  },
  gap: 'inherit',
});
