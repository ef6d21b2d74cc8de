/*
 * Edits the address of one link in a small form with a confirm and a cancel button. The address is
 * read from the editor once, held as text while the user types, and normalized on confirming.
 * Meanwhile the place of the link is kept as a bookmark that moves along with each change of the
 * document. Confirming goes back to that place before it changes or removes the link, while
 * cancelling leaves the document as it is.
 */
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import type { Editor, EditorEvents } from '@tiptap/core';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { CheckIcon } from '../../../icons/actionIcons';
import { CloseIcon } from '../../../icons/controlIcons';
import { normalizeLinkHref } from '../../../markdown/links/normalizeLinkHref';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import { linkAddress, removeLink, retargetLink } from '../linkCommands';

/** Changes the address of the link in which the selection stood when it opened. */
export function LinkField({ editor, onClose }: { readonly editor: Editor; readonly onClose: () => void }) {
  // The initializer runs on the first render only, so a caret that moves later doesn't change what
  // the typed text is compared with.
  const [original] = useState(() => linkAddress(editor));
  const [text, setText] = useState(original || 'https://');
  const [isInvalid, setIsInvalid] = useState(false);
  const returnToLink = useWayBack(editor);

  const close = () => {
    editor.view.focus();
    onClose();
  };
  const confirm = () => {
    const typed = text.trim();
    // A stored target such as "README.md" would become a web address.
    if (typed && typed === original) return close();
    const href = normalizeLinkHref(typed);
    // The field stays open with the alert. An empty text passes, since it asks for removal.
    if (typed && !href) return setIsInvalid(true);
    // Must come before the commands below: they are given no position, and the selection may have
    // left the link by now.
    returnToLink();
    close();
    // Unusable words have returned above, so without an href the field was emptied.
    if (href) retargetLink(editor, href);
    else removeLink(editor);
  };
  const answerKey = (event: KeyboardEvent) => {
    // An Enter that ends an IME composition belongs to the input, as do the other keys.
    if (isImeComposing(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    if (event.key === 'Enter') confirm();
    else close();
  };

  return (
    <div>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '2px' }}>
        <InputBase
          autoFocus
          placeholder="https://"
          value={text}
          error={isInvalid}
          onChange={({ target }) => {
            setText(target.value);
            setIsInvalid(false);
          }}
          onKeyDown={answerKey}
          sx={{ width: 260, paddingInline: '8px', fontSize: '13px' }}
        />
        <CompactIconButton title="确定 (Enter)" onClick={confirm}>
          <CheckIcon />
        </CompactIconButton>
        <CompactIconButton title="取消 (Esc)" onClick={close}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      {isInvalid && (
        <Box role="alert" sx={{ padding: '2px 8px 4px', fontSize: '12px', color: 'error.main' }}>
          请输入有效的网址、邮箱或本地文件链接
        </Box>
      )}
    </div>
  );
}

/** The field stays open while the caret goes elsewhere, and its address isn't meant for the text there. */
function useWayBack(editor: Editor): () => void {
  const place = useRef(editor.state.selection.getBookmark());
  useEffect(() => {
    const follow = ({ transaction, appendedTransactions }: EditorEvents['transaction']) => {
      // The appended transactions come after the first one, since each mapping starts from the
      // document that the one before it left.
      for (const { mapping } of [transaction, ...appendedTransactions])
        place.current = place.current.map(mapping);
    };
    editor.on('transaction', follow);
    return () => void editor.off('transaction', follow);
  }, [editor]);
  return () => editor.view.dispatch(editor.state.tr.setSelection(place.current.resolve(editor.state.doc)));
}
