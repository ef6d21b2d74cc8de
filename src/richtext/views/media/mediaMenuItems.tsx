import { copyImage } from '../../../editor/preview/copyImage';
import { openAttachment } from '../../../editor/preview/storedFiles/attachmentCard';
import { PictureIcon } from '../../../editor/toolbar/commandIcons';
import { OpenWindowIcon } from '../../../icons/controlIcons';
import { CopyIcon } from '../../../icons/listIcons';
import { TrashIcon } from '../../../icons/trashIcons';
import type { ContextMenuItem } from '../../../ui/ItemContextMenu';
import { notifyError } from '../../../ui/notify/notify';
import type { MediaKind } from './mediaSource';

interface Media {
  readonly kind: MediaKind;
  readonly src: string;
  /** Where the browser loads it from. */
  readonly url: string | undefined;
  readonly enlarge: () => void;
  readonly remove: () => void;
}

export function mediaMenuItems({ kind, src, url, enlarge, remove }: Media): ContextMenuItem[] {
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
      onClick: () => url && copyImage(url),
    },
    { divider: true },
    { label: '删除', icon: <TrashIcon />, danger: true, onClick: remove },
  ];
}

function copyLink(src: string): Promise<void> {
  return navigator.clipboard.writeText(src).catch(() => notifyError('复制链接失败'));
}
