/*
 * Calls a tool over MCP and gives a test its first text block, parsed as JSON.
 */
import type { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { CallToolResultSchema } from '@modelcontextprotocol/sdk/types.js';

export async function callMcpTool(client: Client, name: string, args?: Record<string, unknown>) {
  return readToolResult(await client.callTool({ name, arguments: args }));
}

/** The tool's value. A tool error has `isError` in it. */
export function readToolResult(result: unknown) {
  const { content, isError } = CallToolResultSchema.parse(result);
  const value = JSON.parse(content[0]?.type === 'text' ? content[0].text : '');
  // With `isError` true, a value of `{ id: 1 }` becomes `{ id: 1, isError: true }`.
  return isError === undefined ? value : { ...value, isError };
}
