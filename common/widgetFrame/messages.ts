import { isRecord } from '../isRecord';
import type { KeyPress } from '../pageKeys';
import type { WidgetSize } from '../types/widgets/widget';
import type { WidgetSurface } from '../types/widgets/widgetSummary';

// What a widget's document and the page that shows it say to each other. No message of the document names an instance
// or a permission: the page knows whom it shows, so a widget cannot act for another.

/** In characters. */
export const TEXT_LIMITS = { errorMessage: 1000, stack: 4000, console: 2000 } as const;
export const MAX_LAYOUT_ISSUES = 4;
/** In pixels, unless the page sets another. */
export const DEFAULT_MAX_HEIGHT = 900;

/** Where and how a widget is shown. */
export interface WidgetEnv {
  /** Or the id of a draft. */
  readonly instanceId: string;
  readonly instanceName: string;
  readonly size: WidgetSize;
  readonly surface: WidgetSurface;
  readonly theme: 'light' | 'dark';
  readonly locale: string;
  readonly draft: boolean;
  readonly maxHeight: number;
  /** CSS variables for the document's root. */
  readonly vars: Readonly<Record<string, string>>;
}

/** How a document looks a moment after it has loaded. */
export interface WidgetHealth {
  /** The number of visible characters. */
  readonly text: number;
  readonly elements: number;
  readonly height: number;
  /** By how many pixels it is wider than its frame. */
  readonly overflowX: number;
  /** Texts that cannot be read. */
  readonly issues: readonly string[];
}

export type CallParams = Readonly<Record<string, unknown>>;

export type CallAnswer =
  { readonly result: unknown } | { readonly error: { readonly message: string; readonly code: string } };

/** From the document to the page. */
export type FrameMessage =
  | { readonly type: 'ready' }
  | { readonly type: 'rpc'; readonly id: number; readonly method: unknown; readonly params: CallParams }
  | { readonly type: 'resize'; readonly height: number }
  | { readonly type: 'error'; readonly message: string; readonly stack: string; readonly extra?: string }
  | { readonly type: 'console'; readonly level: 'error' | 'warn'; readonly text: string }
  | ({ readonly type: 'health' } & WidgetHealth)
  | { readonly type: 'pointer'; readonly interactive: boolean }
  | { readonly type: 'key'; readonly press: KeyPress };

/** From the page to the document. */
export type HostMessage =
  | { readonly type: 'init'; readonly env: WidgetEnv }
  | ({ readonly type: 'rpc-result'; readonly id: number } & CallAnswer)
  | { readonly type: 'event'; readonly event: string; readonly payload: unknown }
  | { readonly type: 'pointer-probe'; readonly x: number; readonly y: number };

export function tagged<Message extends FrameMessage | HostMessage>(message: Message) {
  return { __zezar: 1, ...message };
}

export function isTagged(data: unknown): data is Readonly<Record<string, unknown>> {
  return isRecord(data) && data.__zezar === 1;
}
