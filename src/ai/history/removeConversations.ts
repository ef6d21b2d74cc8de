/*
 * Asks the user, then hands the ids to the store's delete action; the question names a single
 * conversation by its title and several by their number.
 */
import { cutText } from '../../../common/cutText';
import { useStore } from '../../store/useStore';
import { confirmAction } from '../../ui/notify/notify';

const LONGEST_TITLE = 40;

/** They go for good, so it asks before. Answers whether they are gone. */
export async function removeConversations(ids: readonly string[]): Promise<boolean> {
  // Without ids there is no question, and `nameOf` can rely on at least one.
  if (ids.length === 0) return false;
  const isConfirmed = await confirmAction({
    title: '删除对话',
    message: `${nameOf(ids)}将被彻底删除，无法恢复。`,
    confirmText: '删除',
    danger: true,
  });
  if (isConfirmed) useStore.getState().aiDeleteConvs(ids);
  return isConfirmed;
}

function nameOf(ids: readonly string[]): string {
  if (ids.length > 1) return `这 ${ids.length} 个对话`;
  const conversation = useStore.getState().aiConversations.find(({ id }) => id === ids[0]);
  // The fallback serves an id that isn't in the store as well as an empty title.
  return `「${cutText(conversation?.title || '新对话', LONGEST_TITLE)}」`;
}
