/*
 * Keeps the state of the stand-alone server for the settings page and carries out installing and
 * removing it. A check on mount fills the installed flag, the package information and the details.
 * Installing runs as long work under a shared key, so the running state is known even to a page
 * that was left and opened again; progress events update the local installation meanwhile. After a
 * successful installation the check runs again, whereas removal just clears the local state.
 */
import { useCallback, useEffect, useState } from 'react';
import type { McpInstallInfo, McpInstallProgress, McpPackageInfo } from '../../../common/types/ai/mcp';
import { findBridge } from '../../api/bridge';
import { runLongWork, useIsRunning } from '../../store/longWork';
import { useIsShown } from '../../utils/hooks/useIsShown';
import { mcpApi } from './mcpApi';

export interface Installation {
  /**
   * From 0 to 100.
   */
  readonly percent: number;
  readonly status: string;
}

/** The stand-alone server on this computer: whether it is there, and how it comes and goes. */
export function useMcpServer() {
  const isShown = useIsShown();
  // Comes from the shared store and not from this component, so it can be true on a fresh mount
  // while the local installation is still undefined.
  const isInstalling = useIsRunning('mcpInstall');
  // Starts true, so the first render doesn't pass for a finished check that found nothing.
  const [isLoading, setLoading] = useState(true);
  const [isInstalled, setInstalled] = useState(false);
  const [info, setInfo] = useState<McpInstallInfo>();
  const [packageInfo, setPackageInfo] = useState<McpPackageInfo>();
  const [installation, setInstallation] = useState<Installation>();

  // The empty dependency list keeps the function's identity, so the effect below runs on mount and
  // not after every render.
  const check = useCallback(async () => {
    setLoading(true);
    // Neither request rejects, so Promise.all waits for both and one failure doesn't throw away
    // the other's answer.
    const [checked, described] = await Promise.all([mcpApi.checkMCPInstalled(), mcpApi.getMCPPackageInfo()]);
    if (described.success) setPackageInfo(described.data);
    if (checked.success) setInstalled(checked.data === true);
    else console.error('检查 MCP 安装状态失败:', checked.error);
    if (checked.success && checked.data) {
      // Asked for just when the server is there. If it fails, the details from an earlier check
      // stay.
      const details = await mcpApi.getMCPInstallInfo();
      if (details.success) setInfo(details.data);
    }
    setLoading(false);
  }, []);
  useEffect(() => void check(), [check]);

  /** Answers why it failed, if it did. */
  const install = async (): Promise<string | undefined> => {
    // Carries the error out of the work function, whose own return value is the notice handed to
    // runLongWork.
    let failure: string | undefined;
    await runLongWork(
      'mcpInstall',
      async () => {
        setInstallation({ percent: 0, status: '正在连接服务器...' });
        // Subscribed before the installation is requested, so that its first progress events
        // aren't missed.
        const stopListening = findBridge()?.mcp?.onProgress((progress) =>
          setInstallation(readProgress(progress)),
        );
        const answer = await mcpApi.installMCPServer();
        // Reached after a failure too, as mcpApi answers with an envelope and doesn't throw.
        // Without it the listener would go on writing progress after the end.
        stopListening?.();
        if (answer.success) {
          setInstallation({ percent: 100, status: '安装成功！' });
          // Awaited before the installation is cleared, so the card goes from progress to
          // installed without offering the install button in between.
          await check();
        }
        setInstallation(undefined);
        failure = answer.success ? undefined : answer.error;
        if (answer.success) return { severity: 'success', message: 'MCP Server 安装成功' };
        return { severity: 'error', message: `MCP Server 安装失败：${answer.error}` };
      },
      { isShown },
    );
    return failure;
  };

  /** Answers whether it is gone. */
  const uninstall = async (): Promise<boolean> => {
    setLoading(true);
    const answer = await mcpApi.uninstallMCPServer();
    if (answer.success) {
      setInstalled(false);
      setInfo(undefined);
    } else console.error('卸载 MCP Server 失败:', answer.error);
    setLoading(false);
    return answer.success;
  };

  return {
    isLoading,
    isInstalled,
    info,
    packageInfo,
    // Who comes back doesn't know how far it is.
    installation: installation ?? (isInstalling ? { percent: 0, status: '正在下载并安装...' } : undefined),
    install,
    uninstall,
  };
}

/**
 * A missing percent counts as 0. A downloading event with 42 gives 42 and '下载中... 42%'; a status
 * without a text of its own takes the general wording with the same number.
 */
function readProgress({ status, percent = 0 }: McpInstallProgress): Installation {
  const texts = {
    downloading: `下载中... ${percent}%`,
    extracting: '正在解压...',
    retrying: '下载失败，正在重试...',
  };
  return { percent, status: texts[status] ?? `正在下载并安装... ${percent}%` };
}
