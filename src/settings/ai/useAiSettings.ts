import { useEffect, useMemo, useState } from 'react';
import type { AiConfig, AiProvider } from '../../../common/types/ai/ai';
import { AI_CONFIG_SAVED } from '../../ai/composer/useVisionFlag';
import type { ConfigSource } from '../shared/form/ConfigForm';
import { useConfigForm } from '../shared/form/useConfigForm';

type UpdateAiField = <Key extends keyof AiConfig>(key: Key, value: AiConfig[Key]) => void;

export type AiSettingsForm = ReturnType<typeof useAiSettings>;

/** Saved when their field is left: half a key or half an address is of no use to anybody. */
const TYPED_FIELDS: readonly (keyof AiConfig)[] = ['apiKey', 'apiUrl', 'webSearchApiKey', 'webSearchApiUrl'];

export const AI_DEFAULTS: AiConfig = {
  enabled: false,
  provider: 'openai',
  apiKey: '',
  apiUrl: '',
  model: 'gpt-5.6-terra',
  temperature: 0.7,
  temperatureEnabled: false,
  apiFormat: 'openai',
  limitMaxTokens: false,
  maxTokens: 2000,
  visionEnabled: false,
  autoTitleEnabled: false,
  autoTagsEnabled: false,
  canvasSvgEnabled: true,
  webSearchEnabled: false,
  webSearchProvider: 'vevidudo',
  webSearchApiKey: '',
  webSearchApiUrl: '',
  webSearchCount: 5,
};

const SOURCE: ConfigSource<AiConfig> = {
  service: 'ai',
  defaults: AI_DEFAULTS,
  read: () => appBridge.ai.getConfig(),
  write: (_config, edits) => saveAiConfig(edits),
};

/** The assistant's configuration as the tab shows it, and the ways to change it. */
export function useAiSettings() {
  const { form, config } = useConfigForm(SOURCE);
  const providers = useProviders();
  const updateAiField = useMemo<UpdateAiField>(
    () => (key, value) => (TYPED_FIELDS.includes(key) ? form.type : form.change)({ [key]: value }),
    [form],
  );
  return {
    config,
    providers,
    selectedProvider: providers.find(({ id }) => id === config.provider),
    ready: config.enabled && Boolean(config.apiKey && (config.provider !== 'custom' || config.apiUrl)),
    updateAiField,
    save: form.save,
    chooseProvider: ({ id, models }: AiProvider) =>
      form.exchange({ provider: id }, { apiKey: '', model: models[0] ?? config.model }),
    chooseSearchProvider: (webSearchProvider: AiConfig['webSearchProvider']) =>
      form.exchange({ webSearchProvider }, { webSearchApiKey: '' }),
  };
}

/**
 * Only what was changed is sent. The rest may be newer in the database: another computer can have changed it, and a key that
 * can't be decrypted just now reads as empty.
 */
async function saveAiConfig(edits: Partial<AiConfig>) {
  const answer = await appBridge.ai.saveConfig(edits);
  window.dispatchEvent(new Event(AI_CONFIG_SAVED));
  return answer;
}

function useProviders(): readonly AiProvider[] {
  const [providers, setProviders] = useState<readonly AiProvider[]>([]);
  useEffect(() => {
    appBridge.ai.getProviders().then(
      (answer) => answer.success && answer.data && setProviders(answer.data),
      (error) => console.error('加载AI提供商列表失败:', error),
    );
  }, []);
  return providers;
}
