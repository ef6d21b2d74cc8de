/*
 * Configures the assistant's web search: an on-off switch in the heading, then the service, its
 * key, the number of results and a test. All values live in the shared form, which the controls
 * read and update. Text fields also call the form's save when they are left. The test button first
 * checks that the settings are complete and then tries them as they stand in the form.
 */
import Box from '@mui/material/Box';
import Switch from '@mui/material/Switch';
import type { AiConfig } from '../../../common/types/ai/ai';
import { ActionButton } from '../shared/ActionButton';
import { ConfigField } from '../shared/form/ConfigField';
import { useServiceTest } from '../shared/form/useServiceTest';
import { SettingsCard } from '../shared/SettingsCard';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { ChoiceField } from './ChoiceField';
import { NumberSlider, numberMarks } from './NumberSlider';
import { anchorSx, fadedSx, formCardSx, WEB_SECTION } from './sections';
import { AI_DEFAULTS, type AiSettingsForm } from './useAiSettings';

/**
 * The values are stored as webSearchProvider; 'custom' is also what brings up the endpoint field
 * below and makes an address mandatory for the test.
 */
const SERVICES = [
  { value: 'vevidudo', label: '官方联网搜索' },
  { value: 'custom', label: '自定义端点' },
] as const;

/**
 * The service is changed through chooseSearchProvider instead of updateAiField, unlike the other
 * fields here. Switching search off fades the card but leaves its fields mounted and their values
 * untouched, so they are there when it is switched on again.
 */
export function WebSearchSection({
  form: { config, updateAiField, chooseSearchProvider, save },
}: {
  readonly form: AiSettingsForm;
}) {
  return (
    <Box component="section" id={WEB_SECTION} sx={[anchorSx, { marginTop: '32px' }]}>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <SettingsSectionLabel first>联网搜索</SettingsSectionLabel>
        <Switch
          checked={config.webSearchEnabled}
          onChange={(_event, isOn) => updateAiField('webSearchEnabled', isOn)}
          slotProps={{ input: { role: 'switch', 'aria-label': '启用联网搜索' } }}
        />
      </Box>
      <SettingsCard sx={[formCardSx, fadedSx(!config.webSearchEnabled, 0.5)]}>
        <ChoiceField
          label="搜索服务商"
          options={SERVICES}
          value={config.webSearchProvider}
          onChoose={({ value }) => chooseSearchProvider(value)}
        />
        <ConfigField
          masked
          label="搜索 API 密钥"
          placeholder="填写联网搜索服务的 API Key"
          value={config.webSearchApiKey}
          onChange={(text) => updateAiField('webSearchApiKey', text)}
          onLeave={save}
        />
        {config.webSearchProvider === 'custom' && (
          <ConfigField
            label="自定义搜索端点"
            placeholder="https://.../web-search"
            help="需兼容官方联网搜索接口的请求/响应结构"
            value={config.webSearchApiUrl}
            onChange={(text) => updateAiField('webSearchApiUrl', text)}
            onLeave={save}
          />
        )}
        <NumberSlider
          label="单次返回结果数"
          colon="："
          min={1}
          max={20}
          step={1}
          marks={numberMarks(1, 10, 20)}
          value={config.webSearchCount}
          fallback={AI_DEFAULTS.webSearchCount}
          onChange={(count) => updateAiField('webSearchCount', count)}
        />
        <TestButton config={config} />
      </SettingsCard>
    </Box>
  );
}

/**
 * Disabled until a key is entered. The remaining conditions are checked on the click, so that the
 * user is told what is missing instead of facing a dead button.
 */
function TestButton({ config }: { readonly config: AiConfig }) {
  const { isTesting, runTest } = useServiceTest();
  // The check for gaps is evaluated at the moment of the click, while the request is wrapped in a
  // function so that runTest decides when it is sent.
  const testWebSearchSettings = () =>
    runTest({
      missing: findMissing(config),
      // Passes the config on screen, including edits that may not have been saved yet.
      ask: () => appBridge.ai.testWebSearch(config),
      passed: '联网搜索测试成功',
      failed: '联网搜索测试失败',
    });
  return (
    <ActionButton
      disabled={!config.webSearchApiKey}
      busy={isTesting}
      onClick={testWebSearchSettings}
      sx={{ justifySelf: 'end' }}
    >
      {isTesting ? '测试中...' : '测试联网搜索'}
    </ActionButton>
  );
}

/**
 * Gives the first obstacle as a message, or undefined when there is none. With search off and a
 * custom endpoint left empty, the user hears about the switch first and about the endpoint only on
 * the next try.
 */
function findMissing(config: AiConfig): string | undefined {
  if (!config.webSearchEnabled) return '请先开启联网搜索';
  if (!config.webSearchApiKey) return '请先填写联网搜索 API Key';
  // The official service needs no address from the user, so an empty one is a gap only for
  // 'custom'.
  return config.webSearchProvider === 'custom' && !config.webSearchApiUrl
    ? '请先填写自定义搜索端点'
    : undefined;
}
