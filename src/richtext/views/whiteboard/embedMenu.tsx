/*
 * Builds the context menu of an embedded board out of its state. Items that change the text or the
 * board are hidden when the text is read-only, and editing and expanding are disabled without a
 * note. Opening and copying need just the reference, so they work for a missing board too.
 */
import type { MouseEvent } from 'react';
import { OpenWindowIcon } from '../../../icons/controlIcons';
import { ExpandIcon } from '../../../icons/headerIcons';
import { CopyIcon, EditIcon } from '../../../icons/listIcons';
import { TrashIcon } from '../../../icons/trashIcons';
import { followLink } from '../../../markdown/links/openLink';
import type { ContextMenuAnchor } from '../../../ui/menus/AnchoredMenu';
import type { ContextMenuItem } from '../../../ui/menus/ItemContextMenu';
import { appLink } from '../../../utils/links/itemLinks';
import { copyLink } from '../../menus/copyText';
import type { EmbedState } from './useEmbedState';

/**
 * The wiki link suggestions search the page for this attribute, to place themselves beside an open
 * menu.
 */
export const EMBED_MENU_PAPER = { 'data-editor-context-menu': '', style: { width: 210 } };

/**
 * A click at 100, 50 gives 102, 52, which puts the anchor just off the pointer.
 */
export function placeEmbedMenu({ clientX, clientY }: MouseEvent): ContextMenuAnchor {
  return { x: clientX + 2, y: clientY + 2 };
}

export function embedMenuItems(embed: EmbedState): ContextMenuItem[] {
  const { note, isEditable, isEditing, isExpanded } = embed;
  const link = appLink('whiteboard', embed.reference);
  return [
    {
      label: '编辑画布',
      icon: <EditIcon />,
      hidden: isEditing || !isEditable,
      disabled: !note,
      onClick: embed.edit,
    },
    { label: '打开原画布', icon: <OpenWindowIcon />, onClick: () => followLink(link) },
    {
      label: isExpanded ? '收起' : '展开',
      icon: <ExpandIcon />,
      disabled: !note,
      onClick: embed.toggleExpanded,
    },
    { label: '复制画布链接', icon: <CopyIcon />, onClick: () => copyLink(link) },
    { divider: true, hidden: !isEditable },
    { label: '删除引用', icon: <TrashIcon />, danger: true, hidden: !isEditable, onClick: embed.remove },
  ];
}
