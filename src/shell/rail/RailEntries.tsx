/*
 * Draws the buttons of the rail's views and connects them to the current view, to dragging and to
 * the widgets' menu. useRailEntries joins the fixed, plugin and widget entries and sorts them by
 * the saved order. Their ids go to useRailDrag, whose drop calls reorder on the same store that
 * the order is read from. During a drag, source and target only mark buttons, and the list itself
 * stays as it is.
 */
import { type MouseEvent, useCallback, useEffect, useMemo } from 'react';
import { useI18n } from '../../i18n/translate';
import { usePluginViewsBySurface } from '../../store/plugins/usePluginViewStore';
import { useStore } from '../../store/useStore';
import { ensureWidgetsLoaded, useWidgetStore } from '../../store/widgets';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { ChristmasIcon } from './christmas/ChristmasIcon';
import { listRailEntries, type RailEntry } from './listRailEntries';
import { NavRailButton } from './NavRailButton';
import { sortEntries } from './railOrder';
import { useRailDrag } from './useRailDrag';
import { useSidebarOrderStore } from './useSidebarOrderStore';
import { widgetEntryItems } from './widgetEntryItems';

/** The views in the user's own order. */
export function RailEntries() {
  const entries = useRailEntries();
  // Follows the shown order, which a move needs to place the source beside its target.
  const ids = useMemo(() => entries.map(({ id }) => id), [entries]);
  const { source, target, handlers } = useRailDrag(ids);
  const [menu, openMenu] = useContextMenu();
  // Keeps its identity while openMenu does, so that the memoised buttons can skip a render.
  const openWidgetMenu = useCallback(
    (viewId: string, event: MouseEvent) => {
      event.preventDefault();
      openMenu({ x: event.clientX, y: event.clientY }, widgetEntryItems(viewId));
    },
    [openMenu],
  );

  const currentView = useStore((state) => state.currentView);
  // Goes to the buttons as it is, since they call onClick with their own id.
  const setCurrentView = useStore((state) => state.setCurrentView);
  const isChristmas = useStore((state) => state.christmasMode);

  return (
    <>
      {entries.map(({ id, tooltip, label, icon, isWidget }) => (
        <NavRailButton
          key={id}
          tourId={id}
          tooltip={tooltip}
          active={id === currentView}
          onClick={setCurrentView}
          onContextMenu={isWidget ? openWidgetMenu : undefined}
          drag={handlers}
          isDragging={id === source}
          dropSide={target?.id === id ? target.side : null}
        >
          {isChristmas ? (
            <ChristmasIcon entryId={id} label={label}>
              {icon}
            </ChristmasIcon>
          ) : (
            icon
          )}
        </NavRailButton>
      ))}
      <ItemContextMenu {...menu} />
    </>
  );
}

function useRailEntries(): readonly RailEntry[] {
  useEffect(ensureWidgetsLoaded, []);
  const { language } = useI18n(); // The entries bring their texts along.
  const pluginViews = usePluginViewsBySurface('main:view');
  const widgets = useWidgetStore((state) => state.widgets);
  const order = useSidebarOrderStore((state) => state.order);
  // Keeps the icon elements the same between renders, without which a memoised button that gets
  // one directly would be drawn anew at each drag step.
  return useMemo(
    () => sortEntries(listRailEntries(pluginViews, widgets), order),
    [pluginViews, widgets, language, order],
  );
}
