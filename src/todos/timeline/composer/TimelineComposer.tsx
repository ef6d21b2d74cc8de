/*
 * Draws the timeline's input box from the store of the Capture it is given, and passes what the
 * user does back to that Capture. Typing, pasting, choosing files and removing chips change the
 * store, and the new state returns through useStore to fill the field, the chips and the buttons.
 * Only the drag highlight is kept here. The effect in useKeptCaret watches the same store, to hold
 * the caret still when text arrives that was not typed.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import IconButton from '@mui/material/IconButton';
import InputBase from '@mui/material/InputBase';
import Tooltip from '@mui/material/Tooltip';
import { type KeyboardEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { ZezarTodoIcon } from '../../../icons/appIcons';
import { AttachIcon, SendIcon } from '../../../icons/composerIcons';
import { AttachmentChips } from '../../../ui/attachments/AttachmentChips';
import { carriesFiles, takePastedFiles } from '../../../ui/attachments/takeFiles';
import {
  composerDockSx,
  composerIconButtonSx,
  composerSmallIconButtonSx,
  composerSurfaceSx,
} from '../../../ui/styles/composer';
import { useHeightReport } from '../../../ui/useHeightReport';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import { type Capture, findSendable } from './Capture';
import { toCaptureEntry } from './captureEntry';
import { VoiceButton } from './VoiceButton';

interface TimelineComposerProps {
  readonly capture: Capture;
  /** Must stay the same. */
  readonly onHeightChange: (height: number) => void;
}

const INVITATION = '记点什么…「待办：」开头会建成待办，也可以拖入图片、文件';

/** The box for quick capture, floating over the end of the feed. */
export function TimelineComposer({ capture, onHeightChange }: TimelineComposerProps) {
  const state = useStore(capture.store);
  const [isDraggedOver, setDraggedOver] = useState(false);
  const dock = useHeightReport(onHeightChange);
  const input = useRef<HTMLTextAreaElement>(null);
  useKeptCaret(input, capture);
  // The same rule decides here as when sending: "待办：买菜" shows the chip, and adding one file takes
  // it away, because the entry is then a note.
  const isTodo = toCaptureEntry(state.text, state.attachments)?.kind === 'todo';
  const placeholder = state.imports > 0 ? '正在添加附件…' : INVITATION;

  // Needs no check of its own: capture.send returns without a change when there is nothing to
  // send.
  const send = () => {
    input.current?.focus(); // Not once the record is stored: by then the user can be writing elsewhere.
    return capture.send();
  };
  const sendOnEnter = (event: KeyboardEvent) => {
    // Shift+Enter stays with the field as a line break, and the Enter that confirms an input
    // method's candidate must not send.
    if (event.key !== 'Enter' || event.shiftKey || isImeComposing(event)) return;
    // Otherwise the browser would also put a line break into the field, and so into the next
    // draft.
    event.preventDefault();
    void send();
  };

  return (
    <Box ref={dock} sx={composerDockSx}>
      <Box
        sx={(theme) => composerSurfaceSx(theme, { highlight: isDraggedOver })}
        onDragOver={(event) => setDraggedOver(carriesFiles(event))}
        onDragLeave={({ currentTarget, relatedTarget }) => {
          // Moving between two children fires this event too, with the child entered as
          // relatedTarget. Outside the window it is null, so the highlight goes.
          if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget)))
            setDraggedOver(false);
        }}
        onDrop={() => setDraggedOver(false)}
      >
        <AttachmentChips attachments={state.attachments} onRemove={capture.remove} />
        <Box sx={{ display: 'flex', alignItems: 'flex-end', gap: '6px', padding: '8px' }}>
          <AttachButton disabled={state.isSubmitting} onClick={capture.chooseFiles} />
          <InputBase
            multiline
            fullWidth
            maxRows={4}
            inputRef={input}
            value={state.text}
            placeholder={isDraggedOver ? '松开以添加文件' : placeholder}
            onChange={(event) => capture.setText(event.target.value)}
            onKeyDown={sendOnEnter}
            onPaste={takePastedFiles(capture.importFiles)}
            slotProps={{ input: { 'aria-label': '新记录' } }}
            sx={inputSx}
          />
          {isTodo && (
            <Chip
              size="small"
              color="primary"
              icon={<ZezarTodoIcon />}
              label="待办"
              sx={{ marginBottom: '6px' }}
            />
          )}
          <VoiceButton capture={capture} disabled={state.isSubmitting} />
          <SendButton
            title={isTodo ? '添加待办' : '发送'}
            isReady={findSendable(state) !== null}
            onClick={send}
          />
        </Box>
      </Box>
    </Box>
  );
}

/** Who is writing goes on there when the words of a recording come in below: the browser would put the caret behind them. */
function useKeptCaret(input: RefObject<HTMLTextAreaElement | null>, { store }: Capture): void {
  // The function subscribe returns is the effect's cleanup, so the listener goes with the
  // composer.
  useEffect(
    () =>
      store.subscribe(({ text }, before) => {
        // Offsets stay valid only when text is added at the end: "abc" becoming "abc\nd" keeps a
        // caret at 1, while a cleared or replaced text is left alone.
        const field = input.current;
        // What is typed stands in the field already.
        if (!field || before.text === '' || text === field.value || !text.startsWith(before.text)) return;
        const { selectionStart, selectionEnd } = field;
        // The listener runs inside setState, before React has written the new value. The microtask
        // sets the selection again after that write.
        queueMicrotask(() => field.setSelectionRange(selectionStart, selectionEnd));
      }),
    [input, store],
  );
}

/**
 * The span carries the tooltip's events, since a disabled button fires none.
 */
function AttachButton(props: { readonly disabled: boolean; readonly onClick: () => void }) {
  return (
    <Tooltip title="添加文件" describeChild>
      <Box component="span" sx={{ display: 'flex', marginBottom: '2px' }}>
        <IconButton {...props} aria-label="添加文件" sx={composerSmallIconButtonSx}>
          <AttachIcon fontSize="small" />
        </IconButton>
      </Box>
    </Tooltip>
  );
}

interface SendButtonProps {
  readonly title: string;
  readonly isReady: boolean;
  readonly onClick: () => void;
}

/**
 * Uses aria-disabled instead of disabled, so the button keeps its focus and tooltip. A click while
 * not ready still arrives and only focuses the field.
 */
function SendButton({ title, isReady, onClick }: SendButtonProps) {
  return (
    <Tooltip title={title}>
      <IconButton
        aria-disabled={!isReady}
        onClick={onClick}
        sx={(theme) => composerIconButtonSx(theme, { active: isReady })}
      >
        <SendIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}

const inputSx = {
  padding: '7px 0',
  fontSize: '14.5px',
  lineHeight: '22px',
} as const;
