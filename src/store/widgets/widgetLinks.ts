import type { PageNote } from '../../../common/types/notes/note';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import { getNoteByIdApi } from '../../api/notes';
import { notifySuccess } from '../../ui/notify/notify';
import { TextBase } from '../saving/TextBase';
import { useStore } from '../useStore';

type LinkedInstance = Pick<WidgetInstance, 'id' | 'name'>;

/** Tells the instances of a widget apart; one that is named like it needs no second name. */
export function widgetInstanceLabel(widgetName: string, instanceName?: string | null): string {
  return !instanceName || instanceName === widgetName ? widgetName : `${widgetName} · ${instanceName}`;
}

/** Without brackets, which would end a link too early. */
export function widgetLinkLabel(widgetName: string, instanceName: string): string {
  return widgetInstanceLabel(widgetName, instanceName).replace(/[[\]]/g, '');
}

/** The link that shows the instance inside a note. */
export function widgetLinkMarkdown(widgetName: string, instance: LinkedInstance): string {
  return `[${widgetLinkLabel(widgetName, instance.name)}](app://widget/${instance.id})`;
}

/** Fails with a text for the user when the note can't be saved. */
export async function appendWidgetLinkToNote(
  { id }: Pick<PageNote, 'id'>,
  widgetName: string,
  instance: LinkedInstance,
): Promise<void> {
  // The caller's copy of the note may be older than what was written since.
  const { title, content } = await getNoteByIdApi(id);
  const text = content.trimEnd();
  const link = `${widgetLinkMarkdown(widgetName, instance)}\n`;
  const changes = { content: text ? `${text}\n\n${link}` : link };
  await new TextBase(content).save(useStore.getState(), id, changes, '插入失败');
  notifySuccess(`已插入到「${title || '未命名笔记'}」`);
}
