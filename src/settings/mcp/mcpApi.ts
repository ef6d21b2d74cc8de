/*
 * Wraps the bridge's installer calls so that callers can read the success flag of a result and
 * need no try block. Every request goes through one helper, which looks up the bridge afresh and
 * turns a missing bridge or a thrown error into a failed envelope.
 */
import type { AppBridge } from '../../../common/bridge';
import { errorMessage } from '../../../common/errorMessage';
import type { ResultEnvelope } from '../../../common/types/result';
import { findBridge } from '../../api/bridge';

/** The installer's requests. None of them throws. */
export const mcpApi = {
  checkMCPInstalled: () => ask((mcp) => mcp.checkInstalled()),
  getMCPInstallInfo: () => ask((mcp) => mcp.getInstallInfo()),
  getMCPPackageInfo: () => ask((mcp) => mcp.getPackageInfo()),
  installMCPServer: () => ask((mcp) => mcp.install()),
  uninstallMCPServer: () => ask((mcp) => mcp.uninstall()),
  getMCPConfigPath: () => ask((mcp) => mcp.getConfigPath()),
} as const;

async function ask<Data>(
  request: (mcp: AppBridge['mcp']) => Promise<ResultEnvelope<Data>>,
): Promise<ResultEnvelope<Data>> {
  // Looked up per call and not once at import, so a bridge that appears later is still found.
  const mcp = findBridge()?.mcp;
  if (!mcp) return { success: false, error: 'MCP API 不可用' };
  try {
    // The await matters: returning the bare promise would let a rejection slip past this catch and
    // reach the caller.
    return await request(mcp);
  } catch (error) {
    return { success: false, error: errorMessage(error) };
  }
}
