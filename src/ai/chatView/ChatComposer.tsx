import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import InputBase from '@mui/material/InputBase';
import { type ClipboardEvent, type KeyboardEvent, type MouseEvent, memo } from 'react';
import { useStore } from 'zustand';
import type { UserContent } from '../../../common/types/ai/conversation';
import { CloseIcon } from '../../icons/controlIcons';
import { copiedFiles } from '../../markdown/paste/copiedFiles';
import { isImageFile } from '../../markdown/paste/storeEach';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { composerDockSx, composerSurfaceSx } from '../../ui/styles/composer';
import { useHeightReport } from '../../ui/useHeightReport';
import { pasteByKeys } from '../../utils/dom/pasteByKeys';
import { type ChatAttachment, pictureParts } from '../attachments/chatAttachments';
import { CONFIRM_PLACEHOLDER, type Composer, isEmpty } from '../composer/Composer';
import { isSendKey } from '../composer/isSendKey';
import { SendButton } from '../composer/SendButton';
import { takeDroppedFiles } from '../composer/takeDroppedFiles';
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
  const draft = useStore(composer.store);
  const dock = useHeightReport(props.onHeightChange);
  const takesPictures = useVisionFlag();
  const [menu, openMenu] = useContextMenu();
  const invitation = takesPictures
    ? '输入消息（可粘贴/拖拽图片）...'
    : '输入消息... (Enter 发送，Shift+Enter 换行)';

  const sendDraft = () => composer.sendDraft(send, withPictures);
  const sendOnEnter = (event: KeyboardEvent) => {
    if (!isSendKey(event)) return;
    event.preventDefault();
    sendDraft();
  };
  const takePastedPictures = (event: ClipboardEvent) => {
    const pictures = copiedFiles(event.clipboardData).filter(isImageFile);
    if (!takesPictures || pictures.length === 0) return;
    event.preventDefault();
    void composer.addPictures(pictures);
  };
  const showMenu = (event: MouseEvent) =>
    openMenu(placeMenuAt(event), [
      { label: '粘贴', onClick: () => pasteInto(composer) },
      { label: '清空输入', disabled: draft.text === '', onClick: () => composer.setText('') },
      { label: '发送', disabled: loading || draft.text.trim() === '', onClick: sendDraft },
    ]);

  return (
    <Box ref={dock} sx={composerDockSx}>
      <Box
        {...(takesPictures && takeDroppedFiles((files) => composer.addPictures(files)))}
        onContextMenu={showMenu}
        sx={(theme) => composerSurfaceSx(theme)}
      >
        <Thumbnails attachments={draft.attachments} onRemove={composer.remove} />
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
            onPaste={takePastedPictures}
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

function Thumbnails(props: {
  readonly attachments: readonly ChatAttachment[];
  readonly onRemove: (id: string) => void;
}) {
  const pictures = props.attachments.filter((attachment) => attachment.kind === 'image');
  if (pictures.length === 0) return null;
  return (
    <Box sx={{ display: 'flex', gap: '10px', padding: '12px 16px 0' }}>
      {pictures.map(({ id, name, dataUrl }) => (
        <Box key={id} sx={thumbnailSx}>
          <img src={dataUrl} alt={name} width={48} height={48} />
          <IconButton aria-label="移除图片" onClick={() => props.onRemove(id)}>
            <CloseIcon sx={{ fontSize: '12px' }} />
          </IconButton>
        </Box>
      ))}
    </Box>
  );
}

function withPictures(text: string, attachments: readonly ChatAttachment[]): UserContent {
  return text ? [{ type: 'text', text }, ...pictureParts(attachments)] : pictureParts(attachments);
}

function pasteInto({ field }: Composer): void {
  if (field.current) void pasteByKeys(field.current);
}

const thumbnailSx = {
  position: 'relative',
  display: 'flex',
  '& img': { borderRadius: '8px', objectFit: 'cover' },
  '& button, & button:hover': {
    position: 'absolute',
    top: '-6px',
    right: '-6px',
    width: '18px',
    height: '18px',
    padding: 0,
    borderRadius: '50%',
    color: '#fff',
    backgroundColor: 'rgba(22,22,24,0.72)',
  },
} as const;
