import type { ToolArguments } from '../../../../common/types/ai/conversation';
import type { ToolRuntime } from '../agent/types';
import { automationTools } from './handlers/automation';
import { canvasTools } from './handlers/canvas';
import { documentTools } from './handlers/documents';
import { memoryTools } from './handlers/memories';
import { noteTools } from './handlers/notes';
import { settingTools } from './handlers/settings';
import { todoTools } from './handlers/todos';
import { webSearchTools } from './handlers/webSearch';
import { widgetTools } from './handlers/widgets';
import type { Tool, ToolHandler, ToolServices } from './types';
import { withoutBlanks } from './withoutBlanks';

/** Whiteboards are missing here: the page that confirms such a card draws and saves it. */
export const HANDLERS: ReadonlyMap<string, ToolHandler> = new Map(
  Object.entries({
    ...noteTools,
    ...todoTools,
    ...memoryTools,
    ...webSearchTools,
    ...documentTools,
    ...widgetTools,
    ...canvasTools,
    ...automationTools,
    ...settingTools,
  }).map(([name, tool]) => [name, toHandler(tool)]),
);

/** Runs a tool now, whether it writes or not: asking the user is the caller's business. Exceptions pass through. */
export async function dispatchTool(
  name: string,
  args: ToolArguments | null | undefined,
  runtime: ToolRuntime | null | undefined,
  services: ToolServices,
): Promise<string> {
  const handler = HANDLERS.get(name);
  if (!handler) return JSON.stringify({ error: `未知工具: ${name}` });
  return handler(args ?? {}, runtime ?? {}, services);
}

function toHandler(tool: Tool): ToolHandler {
  return async (args, runtime, services) =>
    JSON.stringify(await tool(withoutBlanks(args), services, runtime));
}
