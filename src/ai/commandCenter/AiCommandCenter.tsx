/*
 * Puts the assistant's floating panel together: a header to drag it by, the scrolling messages,
 * the input and a corner for resizing. `useGeometry` supplies place and size, while `usePanelChat`
 * first settles the subject and then opens the chat that belongs to it. Header, messages and input
 * all work on that one chat and subject, so a new conversation begun in the header or in the
 * messages shows in all three. Files dropped anywhere on the panel take the same way as those
 * chosen or pasted in the input.
 */
import Box from '@mui/material/Box';
import type { CSSObject } from '@mui/material/styles';
import { useStore } from '../../store/useStore';
import { takeDroppedFiles } from '../../ui/attachments/takeFiles';
import { FloatingPanel } from '../../ui/floatingPanel/FloatingPanel';
import { stillForm } from '../../ui/styles/stillForm';
import { currentPageLocation, standaloneNoteLocation } from '../../utils/pageLocation';
import type { ActionDeps } from '../actions/actionDeps';
import { useVisionFlag } from '../composer/useVisionFlag';
import { useChat } from '../useChat';
import {
  COMMAND_CENTER_BOTTOM_MARGIN,
  COMMAND_CENTER_MARGIN,
  COMMAND_CENTER_MIN_HEIGHT,
  COMMAND_CENTER_MIN_WIDTH,
  COMMAND_CENTER_RIGHT_MARGIN,
} from './geometry';
import { PanelHeader } from './PanelHeader';
import { PanelInput } from './PanelInput';
import { PanelMessages } from './PanelMessages';
import { useGeometry } from './useGeometry';
import { type NoteOverrides, useSubject } from './useSubject';

/**
 * The overrides let a host replace what would otherwise come from the store. Each is optional, and
 * `open` also reaches the hooks for geometry, subject, chat and vision.
 */
export interface AiCommandCenterProps extends NoteOverrides {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly portalContainer?: Element | null;
  readonly updateNoteOverride?: ActionDeps['updateNote'];
  readonly loadNotesOverride?: ActionDeps['loadNotes'];
  readonly userAvatarOverride?: string;
  readonly onTodoUpdated?: () => void;
  /** Where its place and its size are stored. */
  readonly positionPersistKey?: string;
}

/**
 * Compared with the panel's height in pixels: at 429 the messages take their compact look, at 430
 * the full one.
 */
const COMPACT_BELOW = 430;

/** A floating panel in which the user asks the assistant about the note on the screen, or about anything. */
export function AiCommandCenter(props: AiCommandCenterProps) {
  const { open, onClose, portalContainer, positionPersistKey = 'zezar.aiCommandCenter.position' } = props;
  const { panelRef, size, position, dragging, handleDragStart, resizeHandle } = useGeometry(
    open,
    positionPersistKey,
  );
  const { subject, chat, beginChat } = usePanelChat(props);
  // Only a missing override falls back to the store. An empty string counts as given.
  const userAvatar = useStore((state) => props.userAvatarOverride ?? state.userAvatar);
  const visionEnabled = useVisionFlag(open);
  // Dropped, pasted and picked files all pass through here, so the same vision flag applies to
  // each of them.
  const addFiles = (files: readonly File[]) => chat.composer.addFiles(files, { visionEnabled });

  return (
    <FloatingPanel
      {...takeDroppedFiles(addFiles)}
      ref={panelRef}
      open={open}
      layer="aiPanel"
      material="frosted"
      ariaLabel="问 AI"
      portalContainer={portalContainer}
      keyboard={{ name: 'aiCommandCenter', field: chat.composer.field }}
      position={position}
      width={size.width}
      // A note's smallest window would not show its button that closes it.
      minWidth={`min(${COMMAND_CENTER_MIN_WIDTH}px, 100vw - ${2 * COMMAND_CENTER_MARGIN}px)`}
      maxWidth={`calc(100vw - ${2 * COMMAND_CENTER_RIGHT_MARGIN}px)`}
      maxHeight={`calc(100vh - ${2 * COMMAND_CENTER_BOTTOM_MARGIN}px)`}
      sx={panelSx}
    >
      <Box sx={columnSx} style={{ height: size.height }}>
        <PanelHeader
          {...{ subject, portalContainer, dragging, onClose }}
          onDragStart={handleDragStart}
          onNewChat={chat.session.messages.length > 0 ? beginChat : undefined}
        />
        <PanelMessages
          {...{ chat, subject, userAvatar }}
          isCompact={size.height < COMPACT_BELOW}
          onNewChat={beginChat}
        />
        <PanelInput chat={chat} subject={subject} onFiles={addFiles} />
      </Box>
      <Box {...resizeHandle} role="separator" aria-label="拖拽调整 AI 小窗大小" sx={resizeHandleSx} />
    </FloatingPanel>
  );
}

/**
 * What is not named here goes on to `useSubject` as `overrides`. The subject has to come first,
 * because its conversation and note ids are what the chat is opened with.
 */
function usePanelChat({
  open,
  updateNoteOverride,
  loadNotesOverride,
  onTodoUpdated,
  ...overrides
}: AiCommandCenterProps) {
  const subject = useSubject(open, overrides);
  const { conversationId, noteId, note, defaultTitle, isNoteWindow } = subject;
  // The two action overrides are spread in only when given. An absent one leaves its key out
  // instead of setting it to undefined, which could hide a default.
  const chat = useChat(open, {
    conversationId,
    noteId,
    scene: 'floating_panel',
    requestPrefix: 'aicc',
    // A function, so that the place is read from the store when it is asked for and not when the
    // panel was last drawn. A note's own window reports its note instead of the current page.
    getLocation: () =>
      isNoteWindow ? standaloneNoteLocation(noteId) : currentPageLocation(useStore.getState()),
    defaultTitle,
    actionDeps: {
      currentNote: note,
      ...(updateNoteOverride && { updateNote: updateNoteOverride }),
      ...(loadNotesOverride && { loadNotes: loadNotesOverride }),
    },
    onTodoUpdated,
  });

  const beginChat = () => {
    // Without a note the new conversation is tied to none. With one it takes the note's id and the
    // default title.
    useStore.getState().aiNewChat(noteId === null ? undefined : { noteId, title: defaultTitle });
    // The click took the focus to a button, so it is given back to the field for typing.
    chat.composer.field.current?.focus();
  };
  return { subject, chat, beginChat };
}

/**
 * `min()` lets the panel become lower than its minimum in a very low window. The keyframes name
 * only the start, so the animation ends in the panel's own style. `stillForm()` comes last, and
 * its rules win over equal keys above.
 */
const panelSx: CSSObject = {
  display: 'flex',
  flexDirection: 'column',
  minHeight: `min(${COMMAND_CENTER_MIN_HEIGHT}px, 100vh - ${2 * COMMAND_CENTER_MARGIN}px)`,
  animation: 'zezarAiPanel 180ms ease-out',
  '@keyframes zezarAiPanel': { from: { transform: 'translateY(8px) scale(0.98)' } },
  ...stillForm(),
};

/** The panel's border counts towards its height. */
const columnSx = { display: 'flex', flexDirection: 'column', minHeight: 0, marginY: '-1px' } as const;

/**
 * The whole 20px square can be grabbed, while the drawn corner measures 8px: 20 less insets of 8
 * and 4. `touchAction: 'none'` keeps the browser from scrolling during a resize by touch.
 */
const resizeHandleSx = {
  position: 'absolute',
  right: 0,
  bottom: 0,
  width: '20px',
  height: '20px',
  cursor: 'nwse-resize',
  touchAction: 'none',
  '&::after': {
    content: '""',
    position: 'absolute',
    inset: '8px 4px 4px 8px',
    borderStyle: 'solid',
    borderWidth: '0 1.5px 1.5px 0',
    borderColor: 'text.disabled',
    borderBottomRightRadius: '7px',
  },
} as const;
