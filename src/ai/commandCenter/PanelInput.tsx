import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import InputBase from '@mui/material/InputBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { type ChangeEvent, type ClipboardEvent, type KeyboardEvent, useRef } from 'react';
import { useStore } from 'zustand';
import { messageText } from '../../../common/chat/messageModel';
import { AttachIcon, FileIcon } from '../../icons/composerIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { copiedFiles } from '../../markdown/paste/copiedFiles';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { composerSmallIconButtonSx } from '../../ui/styles/composer';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import {
  ATTACHMENT_ACCEPT,
  buildAttachmentContent,
  type ChatAttachment,
} from '../attachments/chatAttachments';
import { CONFIRM_PLACEHOLDER, isEmpty } from '../composer/Composer';
import { isSendKey } from '../composer/isSendKey';
import { SendButton } from '../composer/SendButton';
import type { Chat } from '../useChat';
import { type Subject, shortTitle } from './useSubject';

interface PanelInputProps {
  readonly chat: Chat;
  readonly subject: Subject;
  readonly onFiles: (files: readonly File[]) => void;
}

export function PanelInput({ chat: { composer, session }, subject, onFiles }: PanelInputProps) {
  const draft = useStore(composer.store);
  const sendDraft = () => composer.sendDraft(session.send, buildAttachmentContent);

  const answerKey = (event: KeyboardEvent) => {
    if (isImeComposing(event)) return;
    if (isSendKey(event)) {
      event.preventDefault();
      sendDraft();
    } else if (event.key === 'ArrowUp' && draft.text === '') {
      event.preventDefault();
      composer.setText(messageText(session.messages.findLast(({ role }) => role === 'user')?.content));
    }
  };
  const takePastedFiles = (event: ClipboardEvent) => {
    const files = copiedFiles(event.clipboardData);
    if (files.length === 0) return;
    event.preventDefault();
    onFiles(files);
  };

  return (
    <Box sx={boxSx}>
      <Attachments attachments={draft.attachments} onRemove={composer.remove} />
      {draft.isReading && <Typography sx={[lineSx, { color: 'text.secondary' }]}>正在读取附件…</Typography>}
      {draft.error && (
        <Typography role="alert" sx={[lineSx, { color: 'error.main' }]}>
          {draft.error}
        </Typography>
      )}
      <Box sx={{ display: 'flex', alignItems: 'flex-end', gap: '4px' }}>
        <AttachButton disabled={draft.isReading} onFiles={onFiles} />
        <InputBase
          multiline
          fullWidth
          maxRows={5}
          inputRef={composer.takeField}
          value={draft.text}
          placeholder={session.awaitingConfirm ? CONFIRM_PLACEHOLDER : invitationFor(subject)}
          onChange={(event) => composer.setText(event.target.value)}
          onKeyDown={answerKey}
          onPaste={takePastedFiles}
          slotProps={{ input: { 'aria-label': '消息' } }}
          sx={fieldSx}
        />
        <SendButton
          label="发送"
          loading={session.loading}
          isReady={!draft.isReading && !isEmpty(draft)}
          onSend={sendDraft}
          onStop={session.cancel}
        />
      </Box>
    </Box>
  );
}

function invitationFor({ scope, note }: Subject): string {
  if (scope === 'planning') return '告诉我你的目标、期限或当前困难…';
  if (scope === 'canvas') return '描述你想画什么、改哪里，或问问这张图…';
  return note ? `就「${shortTitle(note, 14)}」问点什么…` : '问 AI 任何问题…';
}

function AttachButton({
  disabled,
  onFiles,
}: { readonly disabled: boolean } & Pick<PanelInputProps, 'onFiles'>) {
  const picker = useRef<HTMLInputElement>(null);
  const takeChoice = ({ target }: ChangeEvent<HTMLInputElement>) => {
    onFiles([...(target.files ?? [])]);
    target.value = ''; // or the same file could not be chosen again
  };
  return (
    <Box sx={{ display: 'flex', marginBottom: '2px' }}>
      <input ref={picker} hidden multiple type="file" accept={ATTACHMENT_ACCEPT} onChange={takeChoice} />
      <CompactIconButton
        title="添加图片或文本文件"
        disabled={disabled}
        onClick={() => picker.current?.click()}
        sx={[composerSmallIconButtonSx, { '& .MuiSvgIcon-root': { fontSize: '18px' } }]}
      >
        <AttachIcon />
      </CompactIconButton>
    </Box>
  );
}

function Attachments(props: {
  readonly attachments: readonly ChatAttachment[];
  readonly onRemove: (id: string) => void;
}) {
  if (props.attachments.length === 0) return null;
  return (
    <Box sx={chipsSx}>
      {props.attachments.map((file) => (
        <Chip
          key={file.id}
          size="small"
          variant="outlined"
          label={file.name}
          icon={
            file.kind === 'image' ? <img src={file.dataUrl} alt="" width={20} height={20} /> : <FileIcon />
          }
          deleteIcon={<CloseIcon />}
          onDelete={() => props.onRemove(file.id)}
        />
      ))}
    </Box>
  );
}

const boxSx = ({ palette, custom: { surface } }: Theme): CSSObject => ({
  flex: 'none',
  margin: '2px 12px 12px',
  padding: '4px',
  border: `1px solid ${surface.strongBorder}`,
  borderRadius: '14px',
  backgroundColor: surface.control,
  transition: 'border-color 160ms ease',
  '&:focus-within': { borderColor: palette.primary.main },
});

const fieldSx = {
  padding: '7px 0',
  fontSize: '13.5px',
  lineHeight: '22px',
} as const;

const lineSx = { maxHeight: '64px', padding: '4px 8px 0', overflowY: 'auto', fontSize: '12px' } as const;

const chipsSx = {
  display: 'flex',
  flexWrap: 'wrap',
  gap: '4px',
  padding: '4px 4px 2px',
  '& .MuiChip-root': { height: '26px', maxWidth: '150px', fontSize: '12px' },
  '& img': { flex: 'none', borderRadius: '4px', objectFit: 'cover' },
} as const;
