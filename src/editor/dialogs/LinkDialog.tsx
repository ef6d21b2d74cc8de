/*
 * Shows a form for a link's address and text and writes the result into the editor. A request for
 * this editor reads the selection, or the link at the caret, into a draft; typing replaces the
 * draft, and confirming normalizes its address, closes the dialog and writes the link, in this
 * order. The draft also carries the document in which its place was counted, so the text may
 * change while the dialog is open.
 */
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import type { Editor } from '@tiptap/core';
import { type KeyboardEvent, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { shallow } from 'zustand/shallow';
import { onLinkEditRequest } from '../../api/requestLinkEdit';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { DialogButtons } from '../../ui/DialogButtons';
import { useCloseOrAsk } from '../../ui/notify/closeOrAsk';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { keepEvents } from '../../utils/dom/keepEvents';
import { type LinkDraft, readLinkDraft, writeLink } from './linkDraft';

/** Makes or changes a link in a rich-text editor. `requestLinkEdit` opens it. */
export function LinkDialog({ editor }: { readonly editor: Editor }) {
  const [opened, setOpened] = useState<LinkDraft | null>(null);
  // Null while the dialog is closed. `opened` keeps what was read, to tell whether anything was
  // typed.
  const [draft, setDraft] = useState(opened);
  const [isInvalid, setIsInvalid] = useState(false);
  useEffect(
    () =>
      onLinkEditRequest(editor, () => {
        const link = readLinkDraft(editor);
        setOpened(link);
        setDraft(link);
        setIsInvalid(false);
      }),
    [editor],
  );
  const close = () => {
    // At once, because an open dialog holds the focus, which the text needs for the next key.
    flushSync(() => setDraft(null));
    editor.view.focus();
  };
  // Typing something and taking it back counts as nothing typed. The call stands before the early
  // return because hooks must run on every render.
  const dismiss = useCloseOrAsk({ hasTyped: !shallow(draft, opened), close }, draft !== null);
  if (!draft) return null;

  const confirm = () => {
    const href = normalizeLinkHref(draft.url);
    setIsInvalid(!href);
    if (!href) return;
    // `draft` still holds the values of this render after `close` has set the state to null.
    close();
    writeLink(editor, draft, href);
  };
  const confirmByEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || isImeComposing(event)) return;
    // `confirm` moves the focus into the editor, where the key's default action could otherwise
    // break the line.
    event.preventDefault();
    confirm();
  };

  return (
    <Dialog {...keepEvents} open onClose={dismiss} disableRestoreFocus maxWidth="xs" fullWidth>
      <DialogTitle sx={{ fontSize: '16px', fontWeight: 700 }}>设置链接</DialogTitle>
      <DialogContent onKeyDown={confirmByEnter}>
        <TextField
          autoFocus
          fullWidth
          size="small"
          margin="dense"
          label="网址或邮箱"
          placeholder="example.com"
          error={isInvalid}
          helperText={isInvalid ? '请输入有效的网址、邮箱或本地文件链接' : '网址可以省略 https://'}
          value={draft.url}
          onChange={({ target }) => {
            // The spread keeps the place, the document and the original text, which `writeLink`
            // needs.
            setDraft({ ...draft, url: target.value });
            setIsInvalid(false);
          }}
        />
        <TextField
          fullWidth
          size="small"
          margin="normal"
          label="显示文字"
          placeholder="留空时显示网址"
          value={draft.text}
          onChange={({ target }) => setDraft({ ...draft, text: target.value })}
        />
      </DialogContent>
      <DialogButtons onCancel={close} onClick={confirm}>
        确定
      </DialogButtons>
    </Dialog>
  );
}
