/*
 * Builds the rail's buttons as data: five fixed views, then plugin views, pinned widgets, and last
 * the plugins and AI views. sortEntries puts the entries of a saved order first and leaves the
 * others in this order. The texts are translated during the call, so a caller that keeps the
 * result must build it again when the language changes.
 */
import type { ReactElement } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { translate } from '../../i18n/translate';
import {
  ZezarCalendarIcon,
  ZezarHomeIcon,
  ZezarNoteIcon,
  ZezarPluginIcon,
  ZezarSparkleIcon,
  ZezarTimelineIcon,
  ZezarTodoIcon,
} from '../../icons/appIcons';
import { WidgetIconByName } from '../../icons/widgetIconNames';
import type { PluginView } from '../../store/plugins/pluginViews';
import { widgetViewId } from '../../store/widgets/widgetViews';
import { PluginViewIcon } from './PluginViewIcon';

/** A button of the rail. */
export interface RailEntry {
  /** The view that it opens. */
  readonly id: string;
  /**
   * Alternative text of the picture that takes the icon's place in Christmas mode.
   */
  readonly label: string;
  /**
   * Shown on hovering, and also the button's accessible name.
   */
  readonly tooltip: string;
  readonly icon: ReactElement;
  /**
   * Only entries with this set get a context menu.
   */
  readonly isWidget?: boolean;
}

/**
 * Just the fields that are read here, so a caller can do without a whole PluginView.
 */
type PluginEntry = Pick<PluginView, 'navId' | 'title' | 'tooltip' | 'icon'>;

/** Every entry in the order that holds until the user changes it. */
export function listRailEntries(
  pluginViews: readonly PluginEntry[],
  widgets: readonly ListedWidget[],
): readonly RailEntry[] {
  // An id must be unique, as it serves as the React key, the view to open, the drag source and the
  // name in the saved order. Changing one loses its saved place.
  return [
    {
      id: 'profile',
      icon: <ZezarHomeIcon />,
      label: translate('sidebar.profile'),
      tooltip: translate('sidebar.profileTooltip'),
    },
    {
      id: 'notes',
      icon: <ZezarNoteIcon />,
      label: translate('sidebar.notes'),
      tooltip: translate('sidebar.notesTooltip'),
    },
    {
      id: 'todo',
      icon: <ZezarTodoIcon />,
      label: translate('sidebar.todos'),
      tooltip: translate('sidebar.todosTooltip'),
    },
    {
      id: 'calendar',
      icon: <ZezarCalendarIcon />,
      label: translate('sidebar.calendar'),
      tooltip: translate('sidebar.calendarTooltip'),
    },
    { id: 'timeline', icon: <ZezarTimelineIcon />, label: '时间轴', tooltip: '时间轴' },
    ...pluginViews.map(({ navId, title, tooltip, icon }) => ({
      id: navId,
      icon: <PluginViewIcon name={icon} />,
      label: title,
      tooltip,
    })),
    ...widgets
      .filter((widget) => widget.pinned)
      .map((widget) => ({
        id: widgetViewId(widget.id),
        icon: <WidgetIconByName icon={widget.manifest.icon} />,
        label: inOneLine(widget.name),
        tooltip: inOneLine(widget.name),
        isWidget: true,
      })),
    {
      id: 'plugins',
      icon: <ZezarPluginIcon />,
      label: translate('common.plugins'),
      tooltip: translate('sidebar.pluginsTooltip'),
    },
    {
      id: 'ai',
      icon: <ZezarSparkleIcon sx={{ '&&': { fontSize: '22px' } }} />,
      label: 'AI',
      tooltip: translate('sidebar.aiTooltip') || 'ZezarAI',
    },
  ];
}
