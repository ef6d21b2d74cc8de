/*
 * Draws one conversation as a list item with its title and its age. Whether `isTicked` is defined
 * decides the form: undefined gives a delete button, a boolean gives a checkbox instead. The
 * delete button stands beside the row's own button and not inside it, so a click on it doesn't
 * also open the conversation. The context menu handler sits on the item around both and so covers
 * either.
 */
import Checkbox from '@mui/material/Checkbox';
import ListItemButton from '@mui/material/ListItemButton';
import { styled } from '@mui/material/styles';
import type { MouseEvent } from 'react';
import { inOneLine } from '../../../common/cutText';
import { TrashIcon } from '../../icons/trashIcons';
import type { AiConversation } from '../../store/main/conversations';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { formatConversationAge } from './conversationTimes';

interface ConversationRowProps {
  readonly conversation: AiConversation;
  readonly isActive: boolean;
  /** Undefined outside the multi-select mode. */
  readonly isTicked?: boolean;
  readonly onClick: (event: MouseEvent) => void;
  readonly onContextMenu: (event: MouseEvent) => void;
  readonly onDelete: () => void;
}

export function ConversationRow({
  conversation,
  isActive,
  isTicked,
  onClick,
  onContextMenu,
  onDelete,
}: ConversationRowProps) {
  // `||` comes after the shortening, so a title that turns out empty gets the fallback just like a
  // missing one.
  const title = inOneLine(conversation.title ?? '') || '新对话';
  // While ticking, the highlight follows the tick: an active but unticked row has `false ?? true`,
  // which is false. It can still be told by its bold title and `aria-current`.
  return (
    <Item onContextMenu={onContextMenu}>
      <ListItemButton selected={isTicked ?? isActive} aria-current={isActive} onClick={onClick}>
        {isTicked !== undefined && (
          <Checkbox
            size="small"
            checked={isTicked}
            tabIndex={-1}
            slotProps={{ input: { 'aria-label': title } }}
          />
        )}
        <div style={{ minWidth: 0 }}>
          <Title style={{ fontWeight: isActive ? 600 : 400 }}>{title}</Title>
          <Time>{formatConversationAge(conversation.updatedAt)}</Time>
        </div>
      </ListItemButton>
      {isTicked === undefined && (
        <CompactIconButton title="删除对话" tone="danger" onClick={onDelete}>
          <TrashIcon />
        </CompactIconButton>
      )}
    </Item>
  );
}

/**
 * Rows out of view are not laid out; 54px stands in for their height until the real one is known.
 * The 38px of padding on the right keep the title clear of the delete button, which is placed over
 * the row. Where there is hover the button is hidden by opacity, so the keyboard can still reach
 * it, and focus shows it.
 */
const Item = styled('li')({
  position: 'relative',
  paddingBottom: '2px',
  contentVisibility: 'auto',
  containIntrinsicSize: 'auto 54px',
  '& .MuiListItemButton-root': { gap: '6px', margin: 0, padding: '7px 38px 7px 10px', borderRadius: '10px' },
  '& .MuiCheckbox-root': { padding: '4px' },
  '& > button': { position: 'absolute', top: '14px', right: '8px' },
  '@media (hover: hover)': { '&:not(:hover) > button:not(:focus-visible)': { opacity: 0 } },
});

const Title = styled('div')({
  overflow: 'hidden',
  fontSize: '13.5px',
  whiteSpace: 'nowrap',
  textOverflow: 'ellipsis',
});

const Time = styled('div')(({ theme }) => ({ fontSize: '11.5px', color: theme.palette.text.secondary }));
