import type { McpPackageInfo } from '../../../common/types/ai/mcp';

/** The first port that the program tries. */
const USUAL_PORT = 47831;

export function mcpEndpoint(port = USUAL_PORT): string {
  return `http://127.0.0.1:${port}/mcp`;
}

/** For a client that starts the installed server itself. */
export function stdioConfiguration(
  folder: string,
  { command, launcher }: Omit<McpPackageInfo, 'size'>,
  platform: string,
): string {
  const launcherPath = [folder, launcher].join(platform === 'win32' ? '\\' : '/');
  return asText({ Zezar: { command, args: [launcherPath] } });
}

/** Under another name than the installed server, so that a client can have both. */
export function httpConfiguration({
  token,
  port,
}: {
  readonly token: string;
  readonly port: number;
}): string {
  return asText({
    zezar: { type: 'http', url: mcpEndpoint(port), headers: { Authorization: `Bearer ${token}` } },
  });
}

function asText(mcpServers: object): string {
  return JSON.stringify({ mcpServers }, null, 2);
}
