/*
 * Reads widget instances from the core for the components that show them. Each question is a
 * function declared once, which useWidgetAnswer asks for a given id. Two of them can also be asked
 * ahead, by askForWidgetPage, and the hooks for the open instance and the live list pass the
 * matching EarlyAnswer along. Undefined stands for a pending answer and null for none, and each
 * hook turns these into what its callers expect.
 */
import type { InstanceSummary, WidgetSummary } from '../../common/types/widgets/widgetSummary';
import { useWidgetStore } from '../store/widgets';
import { EarlyAnswer } from '../utils/EarlyAnswer';
import { askWidgets, useWidgetAnswer, type WidgetQuestion } from './useWidgetAnswer';

interface FoundInstance {
  readonly instance: InstanceSummary;
  readonly widget: WidgetSummary;
}

type Instances = readonly InstanceSummary[];

const readInstance: WidgetQuestion<FoundInstance> = (widgets, id) => widgets.getInstance(id);
const readLive: WidgetQuestion<Instances> = (widgets, id) => widgets.instances(id);
const readDeleted: WidgetQuestion<Instances> = (widgets, id) => widgets.instances(id, { deleted: true });

/**
 * One shared array, so that an absent answer gives the same reference on each render and does not
 * set off effects that depend on it.
 */
const NONE: Instances = [];

/**
 * Each early answer must ask the very question of the hook it is passed to: this one goes with
 * readInstance, the next with readLive.
 */
const earlyActive = new EarlyAnswer((id: string | null) => askWidgets(readInstance, id));
const earlyLive = new EarlyAnswer((widgetId: string | null) => askWidgets(readLive, widgetId));

/** Before the widget's page is drawn. */
export async function askForWidgetPage(widgetId: string): Promise<void> {
  // Both are asked at the same time. The active id may be null, when no instance of this widget is
  // open.
  await Promise.all([earlyActive.ask(findActiveId(widgetId)), earlyLive.ask(widgetId)]);
}

function findActiveId(widgetId: string): string | null {
  return useWidgetStore.getState().activeInstance[widgetId] ?? null;
}

/** An instance with its widget, also a deleted one. Null while it is loading. */
export function useWidgetInstance(reference: string): FoundInstance | { readonly missing: true } | null {
  const found = useWidgetAnswer(readInstance, reference);
  // Undefined becomes null for loading, and null becomes `missing`, so a caller can tell a slow
  // answer from an absent instance.
  return found === undefined ? null : (found ?? { missing: true });
}

/** The instance that is open on a widget's page, unless it has been deleted meanwhile. */
export function useActiveWidgetInstance(widgetId: string): InstanceSummary | null {
  const activeId = useWidgetStore(({ activeInstance }) => activeInstance[widgetId] ?? null);
  const instance = useWidgetAnswer(readInstance, activeId, earlyActive)?.instance;
  // Loading, no open instance and a deleted one all come out as null here.
  return instance && !instance.isDeleted ? instance : null;
}

/** Oldest first. Undefined while they are loading. */
export function useInstances(widgetId: string, { deleted = false } = {}): Instances | undefined {
  // Nothing is asked ahead for deleted instances, so `early` is undefined for them.
  const [question, early] = deleted ? [readDeleted] : [readLive, earlyLive];
  const instances = useWidgetAnswer(question, widgetId, early);
  return instances === null ? NONE : instances;
}
