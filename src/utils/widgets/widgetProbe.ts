import type { WidgetProblem, WidgetSize } from '../../../common/types/widgets/widget';
import type { WidgetHealth } from '../../../common/widgetFrame/messages';

/** A probe that has not finished by then ends with what it has. */
export const PROBE_TIMEOUT_MS = 8000;
/** How long a probe waits for late errors after each report of health. */
export const PROBE_SETTLE_MS = 900;

/** As problems name the sizes, in the order in which they are probed. */
export const WIDGET_SIZE_LABELS = {
  full: '组件主页（full）',
  medium: '笔记 / 小窗（medium）',
  compact: '首页卡片（compact）',
} as const satisfies Record<WidgetSize, string>;

export interface ProbeViewport {
  readonly size?: WidgetSize;
  readonly theme?: 'light' | 'dark';
  readonly width?: number;
}

export interface ProbeResult {
  readonly errors: readonly WidgetProblem[];
  readonly health: WidgetHealth | null;
  /** The draft could not be run, so the lack of errors proves nothing. */
  readonly skipped?: boolean;
}

export interface ProbeRequest {
  readonly id: string;
  readonly draftId: string;
  readonly size: WidgetSize;
  readonly signal?: AbortSignal;
  readonly viewport: ProbeViewport;
  readonly resolve: (result: ProbeResult) => void;
}

/** Filled by the hidden host of the probes for as long as it is mounted. */
export const probeHostRequest: { current: ((request: ProbeRequest) => void) | null } = { current: null };

/** Has a draft run out of sight, at one size and in one theme. */
export function runWidgetProbe(
  draftId: string,
  size: WidgetSize = 'full',
  signal?: AbortSignal,
  viewport: ProbeViewport = {},
): Promise<ProbeResult> {
  const host = probeHostRequest.current;
  if (!host || signal?.aborted) return Promise.resolve({ errors: [], health: null, skipped: true });
  const id = `${draftId}-${size}-${Date.now()}-${Math.random()}`;
  return new Promise((resolve) => host({ id, draftId, size, signal, viewport, resolve }));
}
