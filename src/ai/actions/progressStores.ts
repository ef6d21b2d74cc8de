/*
 * Holds the live progress of cards by action id, in one store for widget stages and another for
 * steps. Each change builds a new byAction object, so subscribers see it by comparing references,
 * and entries stay until clear is called for their id.
 */
import { create } from 'zustand';
import type { StepNode } from '../../../common/types/ai/conversation';

export type WidgetStage = 'writing' | 'testing' | 'fixing' | 'saving';

export interface WidgetProgress {
  readonly stage?: WidgetStage;
  /** The pass of repairs. */
  readonly round?: number;
  readonly chars?: number;
}

interface ByAction<Progress> {
  readonly byAction: Readonly<Record<string, Progress>>;
  clear(actionId: string): void;
}

interface WidgetProgressStore extends ByAction<WidgetProgress> {
  report(actionId: string, patch: WidgetProgress): void;
}

interface ActionStepsStore extends ByAction<readonly StepNode[]> {
  setSteps(actionId: string, steps: readonly StepNode[]): void;
}

export const useWidgetProgressStore = create<WidgetProgressStore>()((set) => ({
  byAction: {},
  // Merges the patch into the entry, so fields that it doesn't name keep their values: reporting
  // only chars leaves stage and round alone.
  report: (actionId, patch) =>
    set(({ byAction }) => ({ byAction: { ...byAction, [actionId]: { ...byAction[actionId], ...patch } } })),
  // Takes the entry out by destructuring and keeps the rest, without changing the old object.
  clear: (actionId) => set(({ byAction: { [actionId]: _cleared, ...byAction } }) => ({ byAction })),
}));

export const useActionStepsStore = create<ActionStepsStore>()((set) => ({
  byAction: {},
  // Replaces the whole list, so the caller must pass the earlier steps along with the new ones.
  setSteps: (actionId, steps) => set(({ byAction }) => ({ byAction: { ...byAction, [actionId]: steps } })),
  clear: (actionId) => set(({ byAction: { [actionId]: _cleared, ...byAction } }) => ({ byAction })),
}));
