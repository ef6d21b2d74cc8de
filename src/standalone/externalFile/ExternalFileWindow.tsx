/*
 * Lays out the window of one outside file as title bar, body, status bar and dialogs. These four
 * get the same editing object and read its store for themselves, so a change made in one shows in
 * the others without passing through here. Only the copy state and the popup menu are held at this
 * level.
 */
import Box from '@mui/material/Box';
import type { MouseEvent } from 'react';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { FileBody } from './FileBody';
import { FileQuestions } from './FileQuestions';
import { FileStatusBar } from './FileStatusBar';
import { FileTitleBar } from './FileTitleBar';
import { externalFileContextMenuItems, moreMenuItems } from './menuItems';
import { useCopyAll, useExternalFile } from './useExternalFile';

/** A file from outside the notes: it is read here, edited in its place or imported. */
export function ExternalFileWindow({ path }: { readonly path: string }) {
  const editing = useExternalFile(path);
  const [isCopied, copyAll] = useCopyAll(editing);
  // One menu serves two openings: a right click puts it at the pointer, while the title bar's
  // button hangs it on itself and brings other items.
  const [menu, openMenu] = useContextMenu();

  const openContextMenu = (event: MouseEvent) => {
    if (event.defaultPrevented) return; // a picture of the preview, which was copied
    event.preventDefault();
    // Null when the click lands outside a text area, as on the preview, so the item builder must
    // cope with both.
    const area = event.target instanceof HTMLTextAreaElement ? event.target : null;
    openMenu({ x: event.clientX, y: event.clientY }, externalFileContextMenuItems(editing, area, copyAll));
  };

  return (
    <>
      <FileTitleBar
        editing={editing}
        isCopied={isCopied}
        onCopyAll={copyAll}
        onMore={(button) => openMenu({ el: button }, moreMenuItems(editing))}
      />
      <Box component="main" sx={{ flex: 1, minHeight: 0, overflow: 'hidden', bgcolor: 'background.paper' }}>
        <FileBody editing={editing} onContextMenu={openContextMenu} />
      </Box>
      <FileStatusBar editing={editing} />
      <ItemContextMenu {...menu} />
      <FileQuestions editing={editing} />
    </>
  );
}
