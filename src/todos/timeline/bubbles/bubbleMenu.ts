import { requireBridge } from '../../../api/bridge';
import { copyImage } from '../../../markdown/preview/copyImage';
import type { ContextMenuItem } from '../../../ui/menus/ItemContextMenu';
import { canConvertToTodo, mergeableCount, mergeDay } from '../actions/noteChanges';
import { hasOwnTag, type TimelineItem } from '../model/timelineItem';
import type { BubbleHost } from './BubbleHost';
import { canEditNoteText, type ItemAtBubble } from './BubbleLayers';

/** The entries of a bubble's context menu. `dayItems` are those that the feed shows on its day. */
export function listBubbleMenu(
  target: ItemAtBubble,
  dayItems: readonly TimelineItem[],
  host: BubbleHost,
): readonly ContextMenuItem[] {
  const { actions, layers } = host;
  const { item } = target;
  // Stays 0 for anything but a note, which hides the entry for merging; a single mergeable record
  // hides it too.
  const mergeable = item.type === 'note' ? mergeableCount(dayItems) : 0;
  return [
    { label: '打开', onClick: () => actions.open(item) },
    { label: '查看详情', onClick: () => layers.openDetail(target) },
    { label: '编辑', hidden: !canEditNoteText(item), onClick: () => layers.edit(target) },
    copyEntry(item, host),
    { divider: true },
    ...entriesOfKind(target, host),
    { label: hasOwnTag(item) ? '编辑标签' : '加标签', onClick: () => layers.editTags(target) },
    { label: '转为待办', hidden: !canConvertToTodo(item), onClick: () => actions.convertToTodo(item) },
    { label: `合并这天的 ${mergeable} 条记录`, hidden: mergeable < 2, onClick: () => mergeDay(dayItems) },
    { divider: true },
    { label: '删除', danger: true, onClick: () => actions.deleteItem(item) },
  ];
}

function entriesOfKind(target: ItemAtBubble, { actions, layers }: BubbleHost): readonly ContextMenuItem[] {
  const { item } = target;
  if (item.type !== 'todo') {
    return [{ label: item.pinned ? '取消置顶' : '置顶记录', onClick: () => actions.togglePin(item) }];
  }
  // Each label names what the click will do, so it is the reverse of the present state.
  const { done, important, urgent } = item;
  return [
    { label: '编辑待办', onClick: () => layers.edit(target) },
    { label: done ? '恢复为未完成' : '标记为完成', onClick: () => actions.toggleComplete(item) },
    {
      label: important ? '取消重要' : '设为重要',
      onClick: () => actions.setFlag(item, { is_important: important ? 0 : 1 }),
    },
    {
      label: urgent ? '取消紧急' : '设为紧急',
      onClick: () => actions.setFlag(item, { is_urgent: urgent ? 0 : 1 }),
    },
  ];
}

function copyEntry(item: TimelineItem, { media }: BubbleHost): ContextMenuItem {
  const { title, fullBody, body, images } = item;
  // Only the first picture can be copied, and only when the item has no text.
  const [image] = images;
  // Empty parts are dropped before joining, so a missing title leaves no blank lines at the top.
  const text = [title, fullBody || body].filter(Boolean).join('\n\n').trim();
  const copy = async () => {
    if (!text) {
      // While the address is not known yet, the reference itself is used.
      if (image) await copyImage(media.store.getState().imageUrls.get(image) ?? image);
    } else if (item.type === 'whiteboard') await requireBridge().system.writeText(text);
    else {
      // A bubble shows a note as one line, without its code.
      const markdown = item.type === 'note' && fullBody ? item.raw.content : fullBody;
      // Loaded at the first copy, so the menu can be shown without this module.
      const { copyMarkdown } = await import('../../../richtext/menus/copyMarkdown');
      await copyMarkdown(title, markdown);
    }
  };
  return {
    label: image && !text ? '复制图片' : '复制内容',
    disabled: !text && !image,
    // Catches a failure of any of the ways to copy, including the import; it is logged and not
    // shown to the user.
    onClick: () => copy().catch((error) => console.error('复制时间轴内容失败:', error)),
  };
}
