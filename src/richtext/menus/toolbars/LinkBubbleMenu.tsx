/*
 * Floats a small toolbar at the link by the caret, with two faces in the same frame: the address
 * with its actions, or a field for changing it. The component holds just the switch between them.
 * The address is read from the editor on each drawing, and the changes go through the link
 * commands or the field.
 */
import Box from '@mui/material/Box';
import type { Editor } from '@tiptap/core';
import { useState } from 'react';
import { OpenWindowIcon } from '../../../icons/controlIcons';
import { CopyIcon, EditIcon } from '../../../icons/listIcons';
import { TrashIcon } from '../../../icons/trashIcons';
import { followAnchor } from '../../../markdown/links/followAnchor';
import { followLink } from '../../../markdown/links/openLink';
import { CODE_FONT } from '../../../theme/codeFont';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { letThroughSx } from '../../../ui/styles/letThroughSx';
import { linkAnchorRect } from '../anchors';
import { copyText, logClipboardFailure } from '../copyText';
import { type EditorMenuProps, FloatingMenu } from '../FloatingMenu';
import { isAtLink, linkAddress, removeLink } from '../linkCommands';
import { LinkField } from './LinkField';

/** Shows where the link at the caret leads, and opens, copies, changes or removes it. */
export function LinkBubbleMenu({ editor, containerRef }: EditorMenuProps) {
  // Stands before the early return, as React needs its hooks in the same order on each drawing.
  const [isEditing, setIsEditing] = useState(false);
  // While the address is being edited, neither the focus nor the caret counts. Otherwise the menu
  // would vanish as soon as the field took the focus from the text. It is the field's onClose that
  // brings the usual condition back.
  if (!isEditing && !(editor.isFocused && isAtLink(editor))) return null;
  return (
    <FloatingMenu
      role="toolbar"
      aria-label="链接"
      containerRef={containerRef}
      findAnchor={() => linkAnchorRect(editor)}
      align={isEditing ? 'center' : 'left'}
      sx={letThroughSx(300)} // It covers the next line.
    >
      {isEditing ? (
        <LinkField editor={editor} onClose={() => setIsEditing(false)} />
      ) : (
        <LinkActions editor={editor} onEdit={() => setIsEditing(true)} />
      )}
    </FloatingMenu>
  );
}

function LinkActions({ editor, onEdit }: { readonly editor: Editor; readonly onEdit: () => void }) {
  const href = linkAddress(editor);
  // An address that starts with "#" is looked up within the editor's own element, and any other is
  // handed to followLink. An empty one can't get here, since the button is disabled then.
  const open = () => (href.startsWith('#') ? followAnchor(href, editor.view.dom) : followLink(href));
  return (
    <>
      <Box title={href} sx={addressSx}>
        {href || '未设置链接'}
      </Box>
      <CompactIconButton title="打开链接" disabled={!href} onClick={open}>
        <OpenWindowIcon />
      </CompactIconButton>
      <CompactIconButton
        title="复制链接"
        disabled={!href}
        onClick={() => copyText(href).catch(logClipboardFailure)}
      >
        <CopyIcon />
      </CompactIconButton>
      <CompactIconButton title="编辑链接" onClick={onEdit}>
        <EditIcon />
      </CompactIconButton>
      <CompactIconButton
        title="移除链接"
        tone="danger"
        sx={{ color: 'error.main' }}
        onClick={() => removeLink(editor)}
      >
        <TrashIcon />
      </CompactIconButton>
    </>
  );
}

/**
 * A long address is cut off with an ellipsis at 260 pixels so that the buttons keep their place.
 * The title of the box still shows it whole.
 */
const addressSx = {
  maxWidth: 260,
  paddingInline: '8px',
  overflow: 'hidden',
  fontFamily: CODE_FONT,
  fontSize: '12px',
  color: 'text.secondary',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
} as const;
