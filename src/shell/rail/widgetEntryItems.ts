/*
 * Builds the menu of a widget's entry from the widget store as it stands at the call, so the
 * actions keep working on the widget that was found then.
 */
import { openWidgetHome, parseWidgetViewId, useWidgetStore } from '../../store/widgets';
import { promptNewWidgetInstance } from '../../store/widgets/widgetActions';
import type { ContextMenuItem } from '../../ui/menus/ItemContextMenu';

/** What the entry of a widget offers beside its page. */
export function widgetEntryItems(viewId: string): readonly ContextMenuItem[] {
  const { widgets, setIntroDismissed, setPinned } = useWidgetStore.getState();
  const widget = widgets.find(({ id }) => id === parseWidgetViewId(viewId));
  // An id that matches no widget in the store gives an empty menu.
  if (!widget) return [];
  const showIntro = () => {
    // Lifts the dismissal before the page opens, so that the page doesn't start out with it.
    setIntroDismissed(widget.id, false);
    openWidgetHome(widget.id);
  };
  return [
    { label: '新建实例', onClick: () => promptNewWidgetInstance(widget) },
    { label: '使用说明', onClick: showIntro },
    { key: 'line', divider: true },
    { label: '从侧边栏取消固定', onClick: () => setPinned(widget.id, false) },
  ];
}
