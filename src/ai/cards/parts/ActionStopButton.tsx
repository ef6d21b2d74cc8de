/*
 * Shows the phase of a card's running task and offers to stop it. The hook subscribes a component
 * to the task list, and the button turns the phase into its label, taking clicks only in the
 * 'generating' phase.
 */
import { useSyncExternalStore } from 'react';
import {
  actionTaskPhase,
  cancelActionTask,
  subscribeActionTasks,
  type TaskPhase,
} from '../../actions/actionTasks';
import { CardButton } from './cardParts';

interface ActionStopButtonProps {
  readonly actionId: string;
  readonly phase: TaskPhase;
}

const LABELS = { generating: '停止', cancelling: '正在停止', committing: '正在保存' } as const;

export function ActionStopButton({ actionId, phase }: ActionStopButtonProps) {
  return (
    <CardButton disabled={phase !== 'generating'} onClick={() => cancelActionTask(actionId)}>
      {LABELS[phase]}
    </CardButton>
  );
}

/** Null unless this page runs the card. */
export function useTaskPhase(actionId: string): TaskPhase | null {
  return useSyncExternalStore(subscribeActionTasks, () => actionTaskPhase(actionId));
}
