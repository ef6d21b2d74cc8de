import { create } from 'zustand';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { findBridge } from '../../api/bridge';
// Takes the home page's widgets out of the stored item before this store writes it for the first time.
import '../home/useHomeStore';
import { pickFields } from '../StoredItem';
import { widgetsItem } from './widgetsItem';

interface WidgetFields {
  readonly widgets: readonly ListedWidget[];
  /** A list has arrived. */
  readonly loaded: boolean;
  /** The instance that a widget's page shows; null shows them all. */
  readonly activeInstance: Readonly<Record<string, string | null>>;
  /** Widgets whose usage notes are hidden. */
  readonly dismissedIntros: readonly string[];
}

interface WidgetState extends WidgetFields {
  /** Answers the new list, or an empty one when the former stays. */
  loadWidgets(): Promise<readonly ListedWidget[]>;
  /** Shows or hides the widget in the side bar. */
  setPinned(widgetId: string, isPinned: boolean): Promise<void>;
  setActiveInstance(widgetId: string, instanceId?: string | null): void;
  isIntroDismissed(widgetId: string): boolean;
  setIntroDismissed(widgetId: string, isDismissed: boolean): void;
}

/** The page's copy of the widget list, and how the widgets' pages are shown. */
export const useWidgetStore = create<WidgetState>()((set, get) => ({
  ...widgetsItem.layOver<WidgetFields>({
    widgets: [],
    loaded: false,
    activeInstance: {},
    dismissedIntros: [],
  }),

  loadWidgets: async () => {
    try {
      const answer = await findBridge()?.widgets?.list();
      if (!answer?.success) return [];
      const widgets = answer.data ?? [];
      set({ widgets, loaded: true });
      return widgets;
    } catch (error) {
      console.error('[widgets] 加载组件列表失败:', error);
      return [];
    }
  },
  setPinned: async (widgetId, pinned) => {
    set(({ widgets }) => ({
      widgets: widgets.map((widget) => (widget.id === widgetId ? { ...widget, pinned } : widget)),
    }));
    await findBridge()?.widgets?.setPinned(widgetId, pinned);
  },

  setActiveInstance: (widgetId, instanceId) =>
    set(({ activeInstance }) => ({
      activeInstance: { ...activeInstance, [widgetId]: instanceId ?? null },
    })),
  isIntroDismissed: (widgetId) => get().dismissedIntros.includes(widgetId),
  setIntroDismissed: (widgetId, isDismissed) =>
    set(({ dismissedIntros }) => {
      const others = dismissedIntros.filter((id) => id !== widgetId);
      return { dismissedIntros: isDismissed ? [...others, widgetId] : others };
    }),
}));

widgetsItem.follow(useWidgetStore, (state) => pickFields(state, ['dismissedIntros']));
