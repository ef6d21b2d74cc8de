import type { StepChunk } from './actionExecution';
import type { ToolArguments } from './conversation';

/** One thing that happens while a reply grows. */
export type ChatChunk =
  | { readonly type: 'content'; readonly content: string }
  /** The turn has failed; `content` says why, in words for the user. */
  | { readonly type: 'error'; readonly content: string }
  /** The model has begun to write a call of this tool. */
  | { readonly type: 'tool_call_prepare'; readonly name: string }
  | { readonly type: 'tool_start'; readonly name: string; readonly args: ToolArguments }
  /** `result` is JSON text. */
  | { readonly type: 'tool_end'; readonly name: string; readonly result: string }
  | StepChunk;
