/*
 * Draws the WebDAV page from the state and handlers that useWebDavPanel gives it. panelMode picks
 * one of three bodies: an invitation to start, the setup wizard, or the cards of the stored
 * account. The message banner stands above all three, so a report survives a change of body. The
 * children get state and handlers as props and hand what is typed back through setDraft.
 */
import Alert from '@mui/material/Alert';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import { useIsRunning } from '../../../store/longWork';
import { ActionButton } from '../../shared/ActionButton';
import { openAddress, PRESET_PROVIDER_HELP_URL } from '../../shared/helpAddresses';
import { PageTitle } from '../PageTitle';
import { PanelAlert } from '../PanelAlert';
import { SyncErrorDetail } from '../status/SyncErrorDetail';
import { SyncStatusCard } from '../status/SyncStatusCard';
import { isPresetProviderUrl } from '../webDavProvider';
import { WebDavAccountCard } from './account/WebDavAccountCard';
import { SyncOnboardingCard } from './setup/SyncOnboardingCard';
import { WebDavSetupWizard } from './setup/WebDavSetupWizard';
import { useWebDavPanel } from './useWebDavPanel';
import { panelMode } from './WebDavPanelModel';
import { HelpIcon } from './webDavIcons';

/** Failures that an account left from earlier may be behind. */
const LOGIN_TROUBLE = /认证|密码|401|403|未授权|凭据|连接失败/;

/** The account through which the user's devices synchronise. */
export function WebDavSyncPanel() {
  const { state, setDraft, handlers } = useWebDavPanel();
  const { status, draft, flow, message, testResult } = state;
  // The model's `cleaningImages` covers just the counting. The deletion runs as long work, and
  // this tells when that is going on.
  const isCleaning = useIsRunning('imageCleanup');
  // Whoever has an account shouldn't be invited to make one, not even for a moment.
  if (!state.isRead) return null;

  // If the first reading failed there is no status, and the page then shows the invitation as long
  // as the wizard is closed.
  const mode = panelMode(state);
  // The model's flag follows the events heard since the page opened; the status also knows of a
  // sync that was already running when it was read.
  const syncing = state.syncing || status?.syncing === true;
  // A stored address decides ahead of the draft, so the help button doesn't come and go while
  // another address is being typed.
  const isPreset = isPresetProviderUrl(
    status?.accountConfigured ? status.config.baseUrl || draft.baseUrl : draft.baseUrl,
  );
  // Serves both the error banner and the notice about a leftover account.
  const clearButton = (
    <ActionButton color="inherit" onClick={handlers.onClearAll} sx={{ flex: 'none', whiteSpace: 'nowrap' }}>
      清除残留配置
    </ActionButton>
  );
  // The banner offers clearing by the wording of an error: "切换失败：认证失败" matches, and so does
  // "连接失败：服务器错误 (503)", through "连接失败". The leftover notice keeps away while saving, when a fresh
  // reading could already show the account that is just being made. In the account card a message
  // scoped "advanced" goes before the test result, and the banner is told that it is a repeat.
  return (
    <Stack spacing="12px">
      <PageTitle caption="坚果云或自建 WebDAV" action={isPreset && <HelpButton />}>
        WebDAV 同步
      </PageTitle>
      <PanelAlert
        isRepeated={message?.scope === 'advanced'}
        isNextAwaited={state.reporting || state.testing}
        message={message}
        onClose={handlers.onCloseMessage}
        action={({ type, text }) => type === 'error' && LOGIN_TROUBLE.test(text) && clearButton}
      />
      {mode === 'EMPTY' && <SyncOnboardingCard onStart={handlers.onStart} />}
      {flow === 'setup' && status?.accountConfigured && !state.saving && (
        <Alert severity="info" action={clearButton}>
          {`检测到本地仍保留上次的同步配置（账号：${status.config.username}）。 如果要彻底重新配置，请先清除残留。`}
        </Alert>
      )}
      {mode === 'SETUP' && (
        <WebDavSetupWizard
          draft={draft}
          setDraft={setDraft}
          testing={state.testing}
          saving={state.saving}
          testResult={testResult}
          switching={flow === 'switch'}
          onTest={handlers.onTest}
          onFinish={handlers.onEnable}
          onCancel={handlers.onCancel}
        />
      )}
      {mode === 'MANAGE' && status && (
        <>
          <SyncStatusCard syncStatus={status} syncing={syncing} onSyncNow={handlers.onSyncNow} />
          <SyncErrorDetail syncStatus={status} onRetry={handlers.onSyncNow} />
          <WebDavAccountCard
            syncStatus={status}
            draft={draft}
            setDraft={setDraft}
            loading={state.busy}
            testing={state.testing}
            syncing={syncing}
            cleaningImages={state.cleaningImages || isCleaning}
            advancedMessage={message?.scope === 'advanced' ? message : testResult}
            handlers={handlers}
          />
        </>
      )}
    </Stack>
  );
}

/**
 * Shown only when `isPreset` holds, since the help it opens is about that one provider.
 */
function HelpButton() {
  return (
    <Tooltip title="查看坚果云帮助">
      <IconButton size="small" onClick={() => openAddress(PRESET_PROVIDER_HELP_URL)}>
        <HelpIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
