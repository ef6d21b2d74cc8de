/*
 * Lists up to 30 earlier conversations that share the panel's subject, and switches to the one
 * picked. The list is drawn from the store, and picking an entry writes the choice back there, so
 * the panel follows without a callback for it. Outside a note's own window a button also leads to
 * the page with all conversations.
 */
import Button from '@mui/material/Button';
import MenuItem from '@mui/material/MenuItem';
import MenuList from '@mui/material/MenuList';
import Popover from '@mui/material/Popover';
import Typography from '@mui/material/Typography';
import { type AiConversation, countMessages } from '../../store/main/conversations';
import { useStore } from '../../store/useStore';
import { LAYERS } from '../../theme/layers';
import { blurFocusedPopover } from '../../ui/menus/blurFocusedPopover';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { formatConversationTime } from '../history/conversationTimes';
import { type Subject, shortTitle } from './useSubject';

/**
 * An `anchor` of null means closed, so there is no separate flag. `onClose` shuts the popover
 * alone, `onClosePanel` the panel around it.
 */
interface HistoryPopoverProps {
  readonly anchor: HTMLElement | null;
  readonly container?: Element | null;
  readonly subject: Subject;
  readonly onClose: () => void;
  readonly onClosePanel: () => void;
}

const MAX_ENTRIES = 30;

/** The earlier conversations about the same note, or about none. */
export function HistoryPopover({ anchor, container, subject, onClose, onClosePanel }: HistoryPopoverProps) {
  const { note, isNoteWindow } = subject;
  // The focus is dealt with before the parent clears the anchor, while the popover still counts as
  // open.
  const close = () => {
    blurFocusedPopover();
    onClose();
  };
  // Popover and panel are told to close first. The change of page is left to `afterDialogs` and
  // not made directly.
  const showAll = () => {
    close();
    onClosePanel();
    afterDialogs(() => useStore.getState().setCurrentView('ai'));
  };

  return (
    <Popover
      open={anchor !== null}
      anchorEl={anchor}
      container={container}
      onClose={close}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      sx={{ zIndex: LAYERS.assistantHistory }}
      slotProps={{ paper: { sx: paperSx } }}
    >
      <Typography noWrap sx={headingSx}>
        {note ? `「${shortTitle(note, 14)}」的对话` : '最近的对话'}
      </Typography>
      <Entries subject={subject} onPicked={close} />
      {!isNoteWindow && (
        <Button size="small" onClick={showAll} sx={{ flex: 'none', marginTop: '4px' }}>
          在 AI 页面查看全部对话
        </Button>
      )}
    </Popover>
  );
}

function Entries({ subject, onPicked }: { readonly subject: Subject; readonly onPicked: () => void }) {
  const { noteId, conversationId } = subject;
  // The selector returns the stored list itself, since a filtered copy would look like a change at
  // each read. A missing or empty `noteId` counts as no note, and a note id of 7 is compared as
  // "7". Empty conversations are left out, except the current one. `filter` has made a new array,
  // so sorting in place leaves the store's order alone. Entries without a time count as 0 and go
  // last, and the cut comes after the sort to keep the newest.
  const entries = useStore((state) => state.aiConversations)
    .filter((other) => (other.noteId || null) === (noteId === null ? null : String(noteId)))
    .filter((other) => countMessages(other) !== 0 || other.id === conversationId)
    .sort((one, other) => (other.updatedAt ?? 0) - (one.updatedAt ?? 0))
    .slice(0, MAX_ENTRIES);
  if (entries.length === 0) return <Typography sx={emptySx}>还没有历史对话</Typography>;

  // Closes the popover in either case. Picking the current conversation does no more than that.
  const pick = (id: string) => {
    onPicked();
    if (id !== conversationId) useStore.getState().aiSwitchConv(id);
  };
  return (
    <MenuList autoFocusItem disablePadding sx={thinScrollbarSx}>
      {entries.map((entry) => (
        <MenuItem
          key={entry.id}
          selected={entry.id === conversationId}
          onClick={() => pick(entry.id)}
          sx={entrySx}
        >
          <Typography noWrap sx={{ fontSize: '13px' }}>
            {entry.title || '新对话'}
          </Typography>
          <Typography sx={{ fontSize: '11.5px', color: 'text.secondary' }}>{describe(entry)}</Typography>
        </MenuItem>
      ))}
    </MenuList>
  );
}

/**
 * The count may be something other than a number. Then the time stands alone, and the filter above
 * keeps the entry, because only a count of exactly 0 removes it.
 */
function describe(entry: AiConversation): string {
  const count = countMessages(entry);
  const time = formatConversationTime(entry.updatedAt);
  return typeof count === 'number' ? `${time} · ${count} 条消息` : time;
}

/**
 * Heading and button do not shrink, so at the full 360px it is the list between them that gives
 * way.
 */
const paperSx = {
  display: 'flex',
  flexDirection: 'column',
  width: '280px',
  maxHeight: '360px',
  padding: '6px',
} as const;

const headingSx = {
  flex: 'none',
  padding: '4px 10px 6px',
  fontSize: '12px',
  fontWeight: 600,
  color: 'text.secondary',
} as const;

/**
 * A menu item is a flex row by default. As a block it puts the title above the time and count.
 */
const entrySx = { display: 'block', height: 'auto', marginX: 0, paddingY: '5px' } as const;

const emptySx = { padding: '18px', fontSize: '13px', textAlign: 'center', color: 'text.secondary' } as const;
