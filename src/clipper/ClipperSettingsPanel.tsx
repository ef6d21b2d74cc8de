/*
 * Puts together the settings page of the web clipper. One call of useClipperStatus supplies the
 * state and the actions, and the sections below get their share as props, so the guide and the
 * pairing section show the same status and create codes the same way.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import type { ClipperStatus } from '../../common/types/plugins/ingress';
import { requireBridge } from '../api/bridge';
import { SuccessIcon } from '../icons/controlIcons';
import { SettingRow } from '../settings/shared/SettingRow';
import { ClipPreferences } from './ClipPreferences';
import { ExtensionInstallGuide } from './ExtensionInstallGuide';
import { PAIRING_ID, PairingSection } from './PairingSection';
import { useClipperStatus } from './useClipperStatus';

/** The settings of the web clipper. */
export function ClipperSettingsPanel() {
  const { clipper } = requireBridge();
  const { status, shownCode, createCode, revoke, save } = useClipperStatus(clipper);
  // Nothing is drawn until a first status is there, so the sections can rely on having one.
  if (!status) return null;

  // The button in the guide is away from where the code appears, so the page scrolls there
  // afterwards. createCode reports a refusal itself and still resolves, so the scrolling happens
  // then too.
  const pair = async () => {
    await createCode();
    document.getElementById(PAIRING_ID)?.scrollIntoView({ behavior: 'smooth', block: 'center' });
  };
  return (
    <Box>
      <Receiver status={status} />
      <ExtensionInstallGuide clipper={clipper} status={status} onPairClick={pair} />
      <PairingSection status={status} shownCode={shownCode} onCreateCode={createCode} onRevoke={revoke} />
      <ClipPreferences settings={status.settings} onSave={save} />
    </Box>
  );
}

function Receiver({ status: { pluginEnabled, running, port } }: { readonly status: ClipperStatus }) {
  const state = running
    ? `运行中 · 127.0.0.1:${port}（只接受本机的浏览器扩展）`
    : '未启动：端口 47831–47835 可能都被占用';
  return (
    <Box>
      {!pluginEnabled && (
        <Alert severity="warning">
          “网页剪藏”插件未启用，浏览器扩展暂时无法发送内容。请在插件中心启用它。
        </Alert>
      )}
      <SettingRow
        primary="本地接收服务"
        secondary={state}
        action={<SuccessIcon color={running ? 'success' : 'disabled'} />}
      />
    </Box>
  );
}
