/*
 * Draws the account form of the cloud recogniser, two test buttons and a note on its use. Typing
 * goes into the form through form.type, and leaving a field calls form.save. The connection test
 * is run from here with the config on screen, while the recognition test belongs to the parent and
 * is only started and watched here.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import type { SpeechSettings } from '../../../common/types/ai/speech';
import { useI18n } from '../../i18n/translate';
import { ActionButton } from '../shared/ActionButton';
import { ConfigField } from '../shared/form/ConfigField';
import { useServiceTest } from '../shared/form/useServiceTest';
import { HelpLink } from '../shared/HelpLink';
import { HELP_ADDRESSES } from '../shared/helpAddresses';
import { SettingsCard } from '../shared/SettingsCard';
import { CardTitle } from '../shared/texts';
import type { RecognitionTest } from './useRecognitionTest';
import { type SttSettingsForm, USUAL_CLUSTER } from './useSttSettings';

interface CloudSpeechCardProps {
  readonly settings: SttSettingsForm;
  readonly test: RecognitionTest;
}

/**
 * The hint about an unreadable token shows only while the token field is empty, so it goes away as
 * soon as a new token is typed.
 */
export function CloudSpeechCard({ settings: { form, config }, test }: CloudSpeechCardProps) {
  const { t } = useI18n();
  return (
    <>
      <SettingsCard sx={{ display: 'grid', gap: '16px' }}>
        <CardTitle component="h4">火山引擎配置</CardTitle>
        <ConfigField
          label="App ID"
          placeholder="控制台获取的应用 ID"
          help={<HelpLink href={HELP_ADDRESSES.speechConsole}>前往火山引擎控制台获取</HelpLink>}
          value={config.volcAppId}
          onChange={(volcAppId) => form.type({ volcAppId })}
          onLeave={form.save}
        />
        <ConfigField
          masked
          label="Access Token"
          placeholder="控制台获取的令牌"
          help={config.isTokenUnreadable && !config.volcToken && t('stt.tokenUnreadable')}
          value={config.volcToken}
          onChange={(volcToken) => form.type({ volcToken })}
          onLeave={form.save}
        />
        <ConfigField
          label="Cluster ID"
          placeholder={USUAL_CLUSTER}
          help={`在控制台开通「一句话识别」服务后获取的 Cluster ID（如 ${USUAL_CLUSTER}）`}
          value={config.volcResourceId}
          onChange={(volcResourceId) => form.type({ volcResourceId })}
          onLeave={form.save}
        />
        <TestButtons config={config} test={test} />
      </SettingsCard>
      <UsageInstructions />
    </>
  );
}

function TestButtons({ config, test }: { readonly config: SpeechSettings; readonly test: RecognitionTest }) {
  const { t } = useI18n();
  const { isTesting, runTest } = useServiceTest();
  // An empty string counts as missing. The Cluster ID is not part of the condition, so both
  // buttons can be used without one.
  const lacksAccount = !config.volcAppId || !config.volcToken;
  const testConnection = () =>
    runTest({
      missing: lacksAccount ? '请填写 App ID 和 Access Token' : undefined,
      // The config goes along with the call, so it includes what is typed but not yet saved. The
      // recognition test differs: it sends the path of a file and an empty object.
      ask: () => appBridge.stt.testConnection(config),
      passed: t('stt.connectionTestSuccess'),
      failed: t('stt.connectionTestFailed'),
    });
  // Each button has a busy flag of its own, so a running connection test does not mark the
  // recognition button as busy, nor the other way round.
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: '8px' }}>
      <ActionButton disabled={lacksAccount} busy={test.isRecognising} onClick={test.tryCloud}>
        {test.isRecognising ? '识别中...' : '测试识别'}
      </ActionButton>
      <ActionButton disabled={lacksAccount} busy={isTesting} onClick={testConnection}>
        {t(isTesting ? 'stt.testing' : 'stt.testConnection')}
      </ActionButton>
    </Box>
  );
}

/**
 * The translation is read as a list of lines. Each line is also its own React key, so no two lines
 * of one language may be equal.
 */
function UsageInstructions() {
  const { t } = useI18n();
  return (
    <Alert role="note" severity="info" sx={{ marginTop: '12px', fontSize: '13px' }}>
      <strong>{t('stt.usageInstructions')}</strong>：
      <Box component="ul" sx={{ margin: '4px 0 0', paddingLeft: '18px' }}>
        {t('stt.usageInstructionsList', { returnObjects: true }).map((line) => (
          <li key={line}>{line}</li>
        ))}
      </Box>
    </Alert>
  );
}
