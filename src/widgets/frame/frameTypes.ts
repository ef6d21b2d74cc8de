import type { SxProps, Theme } from '@mui/material/styles';
import type { Ref } from 'react';
import type { WidgetSize } from '../../../common/types/widgets/widget';
import type { WidgetSurface } from '../../../common/types/widgets/widgetSummary';
import type { FrameMessage } from '../../../common/widgetFrame/messages';

export interface WidgetFrameError {
  readonly message: string;
  readonly stack: string;
  readonly at: number;
}

/** What a frame tells its owner. */
export type WidgetFrameReport =
  | Extract<FrameMessage, { readonly type: 'ready' | 'console' | 'health' | 'pointer' }>
  | ({ readonly type: 'error' } & WidgetFrameError);

export interface WidgetFrameHandle {
  /**
   * Asks the widget whether it takes clicks at a point of the page; it answers with a "pointer" report. False when the
   * point lies outside the frame, and nobody was asked.
   */
  probePointer(clientX: number, clientY: number): boolean;
}

export interface WidgetFrameProps {
  /** Or the id of a draft. */
  readonly instanceId: string;
  readonly size?: WidgetSize;
  readonly surface?: WidgetSurface;
  /** A new value loads the document anew. */
  readonly reloadKey?: number;
  /** At the size "full" the frame fills its place instead. */
  readonly minHeight?: number;
  readonly maxHeight?: number;
  readonly onEvent?: (report: WidgetFrameReport) => void;
  /** With it, errors come with a button that asks the assistant. */
  readonly onFixRequest?: (errors: readonly WidgetFrameError[]) => void;
  readonly showErrors?: boolean;
  /** The widget's surfaces let what is behind them show. */
  readonly translucent?: boolean;
  readonly sx?: SxProps<Theme>;
  readonly ref?: Ref<WidgetFrameHandle>;
}
