/*
 * Builds the context menu of a picture, a recording or an attachment. One list serves the three
 * kinds: entries that don't fit are marked as hidden, and those that fit but can't work at the
 * moment as disabled. Enlarging and removing are left to the caller's callbacks, since they need
 * the node's view.
 */
import { PictureIcon } from '../../../icons/commandIcons';
import { OpenWindowIcon } from '../../../icons/controlIcons';
import { CopyIcon } from '../../../icons/listIcons';
import { TrashIcon } from '../../../icons/trashIcons';
import { BookmarkIcon } from '../../../icons/widgetIcons';
import { copyImage } from '../../../markdown/preview/copyImage';
import { describeAttachment, openAttachment } from '../../../markdown/preview/storedFiles/attachmentCard';
import { useBookmarkStore } from '../../../store/useBookmarkStore';
import type { ContextMenuItem } from '../../../ui/menus/ItemContextMenu';
import { isStoredNote } from '../../isStoredNote';
import { copyLink } from '../../menus/copyText';
import type { MediaKind } from './mediaSource';

interface Media {
  readonly kind: MediaKind;
  readonly src: string;
  readonly alt: string;
  readonly noteId: number | string | null;
  /** Where the browser loads it from. */
  readonly url: string | undefined;
  readonly enlarge: () => void;
  readonly remove: () => void;
}

const UNNAMED = { audio: '录音', attachment: '附件', picture: '图片' } as const;

export function mediaMenuItems({ kind, src, alt, noteId, url, enlarge, remove }: Media): ContextMenuItem[] {
  const isPicture = kind === 'picture';
  return [
    {
      label: '打开文件',
      icon: <OpenWindowIcon />,
      hidden: kind !== 'attachment',
      onClick: () => openAttachment(src),
    },
    { label: '查看原图', icon: <PictureIcon />, hidden: !isPicture, onClick: enlarge },
    { label: '复制链接', icon: <CopyIcon />, hidden: isPicture, onClick: () => copyLink(src) },
    {
      label: '复制图片',
      icon: <CopyIcon />,
      hidden: !isPicture,
      disabled: !url,
      // The entry is disabled without a url already; the check also narrows the type for
      // copyImage.
      onClick: () => url && copyImage(url),
    },
    {
      label: '添加书签',
      icon: <BookmarkIcon />,
      disabled: !isStoredNote(noteId),
      onClick: () => {
        const label = describeAttachment(src, alt, UNNAMED[kind]).name;
        // This is a plain function and no component, so the store is read through getState at the
        // click. The anchor is the src as the note has it, the same value that ImageNodeView puts
        // on its wrapper as data-bookmark-key.
        useBookmarkStore.getState().addBookmark(noteId, { label, anchorText: src });
      },
    },
    { divider: true },
    { label: '删除', icon: <TrashIcon />, danger: true, onClick: remove },
  ];
}
