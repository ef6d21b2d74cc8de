import type { WidgetProblem, WidgetSize } from '../../../common/types/widgets/widget';
import { NOT_CHECKED, probeResultProblems } from './probeResultProblems';
import { type ProbeViewport, runWidgetProbe, WIDGET_SIZE_LABELS } from './widgetProbe';

type Run = Required<ProbeViewport>;

/** A page of its own is tried wide and narrow. */
const RUNS: readonly Run[] = [
  { size: 'full', theme: 'light', width: 960 },
  { size: 'full', theme: 'dark', width: 600 },
  { size: 'medium', theme: 'light', width: 480 },
  { size: 'medium', theme: 'dark', width: 480 },
  { size: 'compact', theme: 'light', width: 320 },
  { size: 'compact', theme: 'dark', width: 320 },
];

/** Runs a draft at each of its sizes, in both themes. An empty list means that it ran everywhere, and well. */
export async function checkWidgetPreview(
  draftId: string,
  sizes?: readonly WidgetSize[] | null,
  signal?: AbortSignal,
): Promise<readonly WidgetProblem[]> {
  const found = new Map<string, { readonly problem: WidgetProblem; readonly runs: Set<Run> }>();
  for (const run of chooseRuns(sizes ?? [])) {
    const result = await runWidgetProbe(draftId, run.size, signal, run);
    if (signal?.aborted) return [NOT_CHECKED];
    for (const problem of probeResultProblems(result).map(withoutQueries)) {
      const key = JSON.stringify([problem.message, problem.stack ?? '']);
      found.set(key, { problem, runs: (found.get(key)?.runs ?? new Set<Run>()).add(run) });
    }
  }
  return [...found.values()].map(({ problem, runs }) => ({
    ...problem,
    message: `[${[...runs].map(describeRun).join('、')}] ${problem.message}`,
  }));
}

function chooseRuns(sizes: readonly WidgetSize[]): readonly Run[] {
  const runs = RUNS.filter(({ size }) => sizes.includes(size));
  return runs.length > 0 ? runs : chooseRuns(['full']);
}

function describeRun({ size, theme, width }: Run): string {
  return `${WIDGET_SIZE_LABELS[size]} ${theme === 'dark' ? '深色' : '浅色'} ${width}px`;
}

/** A stack names the document's address, whose query differs in every run. Line and column stay. */
function withoutQueries({ message, stack }: WidgetProblem): WidgetProblem {
  const clean = (text: string) => text.replace(/(\/index\.html)\?[^\s:)]*/g, '$1');
  return { message: clean(message), ...(stack && { stack: clean(stack) }) };
}
