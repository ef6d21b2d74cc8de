/*
 * Draws the card of an action in progress: finished sections and elapsed time, a bar, and a line
 * on the current step. Steps come from a store keyed by action id, while the seconds come from a
 * timer that lives with the mounted card and starts again at zero on a new mount. Without a
 * positive total on the root step, the count is left out and the bar gets no value.
 */
import { useEffect, useState } from 'react';
import type { StepNode } from '../../../common/types/ai/conversation';
import { formatElapsed } from '../../utils/time/clockTexts';
import { useActionStepsStore } from '../actions/progressStores';
import { actionTitle } from './cardKinds';
import type { CardProps } from './cardProps';
import { ActionProgressBar } from './parts/ActionProgressBar';
import { ActionStopButton, useTaskPhase } from './parts/ActionStopButton';
import { CardFrame } from './parts/CardFrame';
import { CardLine, CardTitle } from './parts/cardParts';

export function RunningActionCard({ action, compact }: Pick<CardProps, 'action' | 'compact'>) {
  const { actionId } = action;
  const phase = useTaskPhase(actionId);
  // The fallback stays outside the selector, as a new array made inside would differ on each call.
  const steps = useActionStepsStore(({ byAction }) => byAction[actionId]) ?? [];
  const elapsed = formatElapsed(useElapsedSeconds());

  // A missing or non-numeric total becomes NaN, which falls back to 0.
  const total = Number(steps.find(({ stepType }) => stepType === 'root')?.meta?.total) || 0;
  // With 3 of 7 sections done, the card shows 3/7 and the bar gets 43.
  const done = steps.filter(({ stepType, status }) => stepType === 'section' && status === 'done').length;
  const current = steps.findLast(({ stepType, status }) => status === 'running' && stepType !== 'root');
  return (
    <CardFrame
      action={action}
      compact={compact}
      isLive
      state={total > 0 ? `${done}/${total} 章 · ${elapsed}` : elapsed}
      buttons={phase && <ActionStopButton actionId={actionId} phase={phase} />}
    >
      <CardTitle>{actionTitle(action)}</CardTitle>
      <ActionProgressBar value={total > 0 ? Math.min(100, Math.round((done / total) * 100)) : undefined} />
      <CardLine>{current ? describeStep(current) : '正在处理，可以继续聊别的'}</CardLine>
    </CardFrame>
  );
}

function describeStep({ title = '', meta }: StepNode): string {
  const words = Number(meta?.words);
  return words > 0 ? `${title} · ${words.toLocaleString()} 字` : title;
}

function useElapsedSeconds(): number {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    const start = Date.now();
    // Reading the clock instead of counting ticks keeps the time right when ticks come late.
    const timer = setInterval(() => setSeconds(Math.round((Date.now() - start) / 1000)), 1000);
    return () => clearInterval(timer);
  }, []);
  return seconds;
}
