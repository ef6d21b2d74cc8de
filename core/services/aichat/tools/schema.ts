/*
 * Builds the list of tool definitions that describes the tools to a model. The groups of
 * definitions are merged into one table, and `TOOLS` looks up each entry of `TOOL_NAMES` in it, so
 * that list alone decides which tools appear and in what order.
 */
import { TOOL_NAMES, type ToolName } from '../../../../common/chat/toolNames';
import type { ToolDefinition } from '../../llm/types';
import { AUTOMATION_TOOLS } from './definitions/automation';
import { CANVAS_TOOLS } from './definitions/canvas';
import { MEMORY_TOOLS } from './definitions/memory';
import { NOTE_TOOLS } from './definitions/notes';
import type { ToolDescription } from './definitions/parameters';
import { PLANNING_TOOLS } from './definitions/planning';
import { SETTING_TOOLS } from './definitions/settings';
import { WEB_TOOLS } from './definitions/web';
import { WIDGET_TOOLS } from './definitions/widgets';
import { WRITING_TOOLS } from './definitions/writing';

/**
 * A `ToolName` that no group describes fails to compile. If two groups held the same key, the
 * later spread would win.
 */
const DESCRIPTIONS: Readonly<Record<ToolName, ToolDescription>> = {
  ...SETTING_TOOLS,
  ...NOTE_TOOLS,
  ...CANVAS_TOOLS,
  ...WIDGET_TOOLS,
  ...PLANNING_TOOLS,
  ...MEMORY_TOOLS,
  ...WRITING_TOOLS,
  ...AUTOMATION_TOOLS,
  ...WEB_TOOLS,
};

/** What the model is told of each tool. Nothing enforces these schemas: the handlers check what they need. */
export const TOOLS: readonly ToolDefinition[] = TOOL_NAMES.map((name) => ({
  type: 'function',
  function: { name, ...DESCRIPTIONS[name] },
}));
