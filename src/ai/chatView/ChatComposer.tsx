/*
 * Draws the message box around one Composer, which owns the draft. Typing, pasted or dropped files
 * and the context menu all change the draft through it, and the component reads the result back
 * from its store. Enter, the button and the menu share one way to send. The session's flags change
 * the button, the menu and the placeholder but don't lock the field, so the next message can be
 * written during a reply.
 */
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import { type KeyboardEvent, type MouseEvent, memo } from 'react';
import { useStore } from 'zustand';
import { takeDroppedFiles, takePastedFiles } from '../../ui/attachments/takeFiles';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { composerDockSx, composerSurfaceSx } from '../../ui/styles/composer';
import { useHeightReport } from '../../ui/useHeightReport';
import { pasteByKeys } from '../../utils/dom/pasteByKeys';
import { CONFIRM_PLACEHOLDER, type Composer, isEmpty } from '../composer/Composer';
import { DraftFiles } from '../composer/DraftFiles';
import { isSendKey } from '../composer/isSendKey';
import { SendButton } from '../composer/SendButton';
import { useVisionFlag } from '../composer/useVisionFlag';
import { placeMenuAt } from '../placeMenuAt';
import type { AiChatSession } from '../session/useAiChatSession';

interface ChatComposerProps extends Pick<AiChatSession, 'loading' | 'awaitingConfirm' | 'send' | 'cancel'> {
  readonly composer: Composer;
  readonly onHeightChange: (height: number) => void;
}

/** The box for a message, floating over the end of the conversation. */
export const ChatComposer = memo(function ChatComposer(props: ChatComposerProps) {
  const { composer, loading, awaitingConfirm, send, cancel } = props;
  // Follows the whole draft, so each keystroke redraws the box, while memo spares it redraws of
  // the parent that leave the props the same.
  const draft = useStore(composer.store);
  const dock = useHeightReport(props.onHeightChange);
  const visionEnabled = useVisionFlag();
  const [menu, openMenu] = useContextMenu();
  // Shown in an empty field, unless a confirmation is awaited and CONFIRM_PLACEHOLDER takes its
  // place.
  const invitation = visionEnabled
    ? '输入消息（可粘贴/拖拽图片）...'
    : '输入消息... (Enter 发送，Shift+Enter 换行)';

  // The flag goes along with each call, so the composer learns its value as of the latest render.
  const addFiles = (files: readonly File[]) => composer.addFiles(files, { visionEnabled });
  const sendDraft = () => composer.sendDraft(send);
  const sendOnEnter = (event: KeyboardEvent) => {
    if (!isSendKey(event)) return;
    // Keeps the key from also putting a line break into the multiline field. Keys that isSendKey
    // turns down return above and keep their normal effect.
    event.preventDefault();
    sendDraft();
  };
  // The entries are built at each opening from the latest render. A draft of two spaces can be
  // cleared from here but not sent, since sending looks at the trimmed text.
  const showMenu = (event: MouseEvent) =>
    openMenu(placeMenuAt(event), [
      { label: '粘贴', onClick: () => pasteInto(composer) },
      { label: '清空输入', disabled: draft.text === '', onClick: () => composer.setText('') },
      { label: '发送', disabled: loading || draft.text.trim() === '', onClick: sendDraft },
    ]);

  // takeField serves as the ref callback and hands the input element to the composer. The field
  // grows with its text up to four rows and scrolls beyond that, and each change in height reaches
  // the parent through the dock's ref.
  return (
    <Box ref={dock} sx={composerDockSx}>
      <Box {...takeDroppedFiles(addFiles)} onContextMenu={showMenu} sx={(theme) => composerSurfaceSx(theme)}>
        <DraftFiles composer={composer} sx={{ padding: '8px 12px 0' }} />
        <Box sx={{ display: 'flex', alignItems: 'flex-end', gap: '6px', padding: '8px 8px 8px 16px' }}>
          <InputBase
            autoFocus
            multiline
            fullWidth
            maxRows={4}
            inputRef={composer.takeField}
            value={draft.text}
            placeholder={awaitingConfirm ? CONFIRM_PLACEHOLDER : invitation}
            onChange={(event) => composer.setText(event.target.value)}
            onKeyDown={sendOnEnter}
            onPaste={takePastedFiles(addFiles)}
            slotProps={{ input: { 'aria-label': '消息' } }}
            sx={{ padding: '7px 0', fontSize: '14.5px', lineHeight: '22px' }}
          />
          <SendButton
            label="发送消息"
            loading={loading}
            isReady={!isEmpty(draft)}
            onSend={sendDraft}
            onStop={cancel}
          />
        </Box>
      </Box>
      <ItemContextMenu {...menu} />
    </Box>
  );
});

/**
 * Does nothing while the composer holds no field. The paste goes through the element, not through
 * setText, and isn't waited for.
 */
function pasteInto({ field }: Composer): void {
  if (field.current) void pasteByKeys(field.current);
}
