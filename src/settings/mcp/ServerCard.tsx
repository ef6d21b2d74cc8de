/*
 * Shows whether the stand-alone server is installed and offers the one action that fits. It holds
 * no state: the caller passes the facts in and gets the clicks back through two callbacks. The
 * installed flag picks the chip and the button, the details appear under an installed server, and
 * a running installation adds a progress bar and disables the button.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import type { McpInstallInfo } from '../../../common/types/ai/mcp';
import { CheckIcon } from '../../icons/actionIcons';
import { TrashIcon } from '../../icons/trashIcons';
import { CodeIcon } from '../../icons/widgetIcons';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption, CardTitle } from '../shared/texts';
import { DownloadIcon } from './DownloadIcon';
import type { Installation } from './useMcpServer';

interface ServerCardProps {
  /**
   * Picks between uninstall and install, independently of whether an installation is running.
   */
  readonly isInstalled: boolean;
  /**
   * Can be missing although the server is installed, since useMcpServer fetches it after the
   * installed flag is set, and that request may fail. The details are then left out. A size of
   * null is shown as '--', while 0 would be shown as '0 B'.
   */
  readonly info?: McpInstallInfo;
  /**
   * Present while an installation runs; its percent goes to the bar unchanged, so it has to lie
   * between 0 and 100.
   */
  readonly installation?: Installation;
  /**
   * Already formatted by the caller, because the same text stands in the progress caption and on
   * the install button.
   */
  readonly megabytes: string;
  readonly onInstall: () => void;
  readonly onUninstall: () => void;
}

export function ServerCard({
  isInstalled,
  info,
  installation,
  megabytes,
  onInstall,
  onUninstall,
}: ServerCardProps) {
  // Presence decides, not the percentage, so an installation at 0 percent counts as running. After
  // a successful install, useMcpServer sets the installed flag before it clears the installation;
  // for that moment the card shows the uninstall button, still disabled.
  const isInstalling = installation !== undefined;
  return (
    <SettingsCard sx={{ display: 'grid', gap: '12px' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
        <CodeIcon color="primary" sx={{ fontSize: '20px' }} />
        <CardTitle component="h3" sx={{ flex: 1 }}>
          Model Context Protocol Server
        </CardTitle>
        {isInstalled ? (
          <Chip size="small" color="success" icon={<CheckIcon />} label="已安装" />
        ) : (
          <Chip size="small" label="未安装" />
        )}
      </Box>
      {isInstalled && info && (
        <Box sx={{ fontSize: '13px', lineHeight: 1.8, color: 'text.secondary', overflowWrap: 'anywhere' }}>
          <div>
            <b>版本:</b> {info.version}
          </div>
          <div>
            <b>大小:</b> {info.size === null ? '--' : `${info.size} B`}
          </div>
          <div>
            <b>路径:</b> {info.path}
          </div>
        </Box>
      )}
      {installation && (
        <Box sx={{ display: 'grid', gap: '6px' }}>
          <Typography variant="body2" role="status">
            {installation.status}
          </Typography>
          <LinearProgress variant="determinate" value={installation.percent} aria-label="安装进度" />
          <Caption>{`下载 ${megabytes}MB，请保持网络连接稳定`}</Caption>
        </Box>
      )}
      <Box sx={{ justifySelf: 'end' }}>
        {isInstalled ? (
          <ActionButton color="error" startIcon={<TrashIcon />} disabled={isInstalling} onClick={onUninstall}>
            卸载
          </ActionButton>
        ) : (
          <ActionButton
            variant="contained"
            startIcon={<DownloadIcon />}
            disabled={isInstalling}
            onClick={onInstall}
          >
            {isInstalling ? '安装中...' : `下载并安装 (~${megabytes}MB)`}
          </ActionButton>
        )}
      </Box>
    </SettingsCard>
  );
}
