/*
 * The panel's input row: attached files above, then the attach button, the text field and the
 * button that sends or stops. Text and files live in the composer's store, not in this component,
 * so `setText` and `sendDraft` act on the same draft that is drawn here. The session supplies
 * `send`, `cancel` and the earlier messages. Files go up through `onFiles`, whether pasted or
 * picked.
 */
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import { type ChangeEvent, type KeyboardEvent, useRef } from 'react';
import { useStore } from 'zustand';
import { messageText } from '../../../common/chat/messageModel';
import { AttachIcon } from '../../icons/composerIcons';
import { takePastedFiles } from '../../ui/attachments/takeFiles';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { composerSmallIconButtonSx } from '../../ui/styles/composer';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { ATTACHMENT_ACCEPT, partFiles } from '../attachments/chatAttachments';
import { CONFIRM_PLACEHOLDER, isEmpty } from '../composer/Composer';
import { DraftFiles } from '../composer/DraftFiles';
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
  // Takes the whole draft, so the row is drawn again with each letter and each change to the
  // files.
  const draft = useStore(composer.store);
  const sendDraft = () => composer.sendDraft(session.send);

  const answerKey = (event: KeyboardEvent) => {
    // While an input method is composing, Enter and the arrows belong to its list of candidates
    // and must neither send nor recall.
    if (isImeComposing(event)) return;
    if (isSendKey(event)) {
      // Otherwise the key would also put a line break into the multiline field.
      event.preventDefault();
      sendDraft();
    } else if (event.key === 'ArrowUp' && draft.text === '') {
      // Arrow up recalls the last question only in an empty field. With text in it, the key goes
      // on moving the cursor between lines.
      event.preventDefault();
      const asked = session.messages.findLast(({ role }) => role === 'user');
      // Only the `own` part of the message returns to the field, without what `partFiles` sets
      // apart. If nothing has been asked yet, `asked` is undefined, which `messageText` is given
      // as it is.
      composer.setText(partFiles(messageText(asked?.content)).own);
    }
  };

  return (
    <Box sx={boxSx}>
      <DraftFiles composer={composer} />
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
          onPaste={takePastedFiles(onFiles)}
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

/**
 * The scope goes before the note: in planning or on a canvas the hint stays the same even when a
 * note is open.
 */
function invitationFor({ scope, note }: Subject): string {
  if (scope === 'planning') return '告诉我你的目标、期限或当前困难…';
  if (scope === 'canvas') return '描述你想画什么、改哪里，或问问这张图…';
  return note ? `就「${shortTitle(note, 14)}」问点什么…` : '问 AI 任何问题…';
}

function AttachButton({
  disabled,
  onFiles,
}: { readonly disabled: boolean } & Pick<PanelInputProps, 'onFiles'>) {
  // The file input is hidden, and the visible button clicks it through this ref.
  const picker = useRef<HTMLInputElement>(null);
  const takeChoice = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // Copied into an array before the value is cleared, because clearing empties the input's live
    // file list. After a cancelled choice the array may be empty.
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

/**
 * `:focus-within` colours the frame of the whole box when the field or one of the buttons inside
 * has the focus.
 */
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

/**
 * The 22px limit for the hint is exactly one line of the field's `lineHeight`, so the two have to
 * change together.
 */
const fieldSx = {
  padding: '7px 0',
  fontSize: '13.5px',
  lineHeight: '22px',
  // A long hint fades out: on a second line it would let the field shrink at the first letter.
  '& :placeholder-shown': {
    maxHeight: '22px',
    maskImage: 'linear-gradient(to left, transparent, #000 24px)',
    '&::placeholder': { whiteSpace: 'nowrap' },
  },
} as const;
