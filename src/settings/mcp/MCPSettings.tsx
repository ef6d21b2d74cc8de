/*
 * Shows the state of the MCP server with its installation and removal, the configuration for
 * clients that start it, and the access over HTTP. The server hook does the work and reports the
 * outcome; this component decides which dialog is open and turns failures into messages. Both
 * actions wait for a confirmation, and a removal also switches the setting off.
 */
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { appearLateSx } from '../../ui/styles/appearLateSx';
import { usePlatform, useSetting, useSettingsPage } from '../shared/useSettingsPage';
import { stdioConfiguration } from './clientConfigurations';
import { McpHttpAccess } from './McpHttpAccess';
import { InstallDialog, MessageDialog, UninstallDialog } from './mcpDialogs';
import { ServerCard } from './ServerCard';
import { StdioInstructions } from './StdioInstructions';
import { useMcpServer } from './useMcpServer';

/** The two ways in for other AI programs: a server that they start, and the running program itself. */
export function MCPSettings() {
  const { saveSetting } = useSettingsPage();
  const isEnabled = useSetting('mcpEnabled');
  const platform = usePlatform();
  const server = useMcpServer();
  // One value for both confirmations, so they cannot be open together.
  const [question, setQuestion] = useState<'install' | 'uninstall'>();
  const [message, setMessage] = useState<string>();
  // The bar gives way once an installation is under way, so a check running at the same time does
  // not hide its progress.
  if (server.isLoading && !server.installation) {
    return <LinearProgress aria-label="正在检查 MCP Server" sx={appearLateSx} />;
  }

  const closeQuestion = () => setQuestion(undefined);
  const install = async () => {
    // The dialog goes first, leaving the card in view while the installation runs.
    closeQuestion();
    const failure = await server.install();
    // Undefined means success; an empty reason would still be reported.
    if (failure !== undefined) setMessage(`安装失败: ${failure}\n\n请检查网络连接或稍后重试。`);
  };
  const uninstall = async () => {
    closeQuestion();
    // The setting is written after a successful removal and just if it was on, so a failed removal
    // leaves it alone.
    if ((await server.uninstall()) && isEnabled) await saveSetting('mcpEnabled', false);
  };
  // The client configuration needs both the installed path and the package info, and stays
  // undefined while either is lacking.
  const { info, packageInfo } = server;
  // Whole units of 2 ** 20 bytes: 44040192 bytes give 42. Dashes stand in while the size is
  // unknown.
  const megabytes = packageInfo ? String(Math.round(packageInfo.size / 2 ** 20)) : '--';
  return (
    <Stack spacing="12px">
      <ServerCard
        isInstalled={server.isInstalled}
        info={info}
        installation={server.installation}
        megabytes={megabytes}
        onInstall={() => setQuestion('install')}
        onUninstall={() => setQuestion('uninstall')}
      />
      {server.isInstalled && (
        <StdioInstructions
          configuration={
            info?.path && packageInfo ? stdioConfiguration(info.path, packageInfo, platform) : undefined
          }
          onCopyFailed={() => setMessage('复制失败，请手动复制')}
        />
      )}
      <McpHttpAccess />
      <InstallDialog
        open={question === 'install'}
        megabytes={megabytes}
        onConfirm={install}
        onClose={closeQuestion}
      />
      <UninstallDialog open={question === 'uninstall'} onConfirm={uninstall} onClose={closeQuestion} />
      {message && <MessageDialog message={message} onClose={() => setMessage(undefined)} />}
    </Stack>
  );
}
