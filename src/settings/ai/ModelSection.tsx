/*
 * Lets the user choose the provider, key and model of the assistant, and try the connection.
 * Everything shown comes from the shared form, and edits go back through it: choices are made in
 * drop-downs, while text fields update the form as they are typed and call its save when they are
 * left. The custom provider adds fields for address and format. The test button works on the
 * config as it stands on screen.
 */
import Box from '@mui/material/Box';
import type { AiConfig } from '../../../common/types/ai/ai';
import { translate, useI18n } from '../../i18n/translate';
import { ActionButton } from '../shared/ActionButton';
import { ConfigField } from '../shared/form/ConfigField';
import { useServiceTest } from '../shared/form/useServiceTest';
import { HelpLink } from '../shared/HelpLink';
import { HELP_ADDRESSES } from '../shared/helpAddresses';
import { SettingsCard } from '../shared/SettingsCard';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { ChoiceField } from './ChoiceField';
import { anchorSx, formCardSx, MODEL_SECTION } from './sections';
import type { AiSettingsForm } from './useAiSettings';

/**
 * The values are what is stored as apiFormat. The const assertion keeps them as literal types, so
 * the chosen value fits the field without a cast.
 */
const FORMATS = [
  { value: 'openai', label: 'OpenAI 格式（/chat/completions）' },
  { value: 'anthropic', label: 'Anthropic 格式（/v1/messages）' },
] as const;

/** Which model answers, and how it is reached. */
export function ModelSection({ form }: { readonly form: AiSettingsForm }) {
  const { t } = useI18n();
  const { config, providers, selectedProvider, updateAiField } = form;
  // Undefined while the provider is not found or has no entry in the address table, and false for
  // the custom one. In each case no link is drawn.
  const keyPage =
    selectedProvider && selectedProvider.id !== 'custom' && HELP_ADDRESSES.apiKeys[selectedProvider.id];
  const ownHelp =
    config.provider === 'custom'
      ? t('ai.localApiKeyDesc')
      : keyPage && <HelpLink href={keyPage}>{t('ai.howToGetApiKey')}</HelpLink>;
  // The notice about an unreadable key takes precedence over the normal help, but goes away as
  // soon as something is typed, because the new key replaces the one that could not be read.
  const keyHelp = config.isKeyUnreadable && !config.apiKey ? t('ai.keyUnreadable') : ownHelp;
  return (
    <Box component="section" id={MODEL_SECTION} sx={anchorSx}>
      <SettingsSectionLabel>模型服务</SettingsSectionLabel>
      <SettingsCard sx={formCardSx}>
        <ChoiceField
          label={t('ai.provider')}
          options={providers.map((provider) => ({ ...provider, value: provider.id, label: provider.name }))}
          value={config.provider}
          onChoose={form.chooseProvider}
        />
        <ConfigField
          masked
          label={t('ai.apiKey')}
          placeholder={t('ai.apiKeyPlaceholder')}
          help={keyHelp}
          value={config.apiKey}
          onChange={(text) => updateAiField('apiKey', text)}
          onLeave={form.save}
        />
        {config.provider === 'custom' && <CustomEndpointFields form={form} />}
        <ModelField form={form} />
        <TestButton config={config} />
      </SettingsCard>
    </Box>
  );
}

/**
 * Rendered only for the custom provider. The format is picked in one step and needs no onLeave;
 * the address is typed, so it is saved when the field is left.
 */
function CustomEndpointFields({ form: { config, updateAiField, save } }: { readonly form: AiSettingsForm }) {
  const { t } = useI18n();
  return (
    <>
      <ChoiceField
        label="接口格式"
        help="服务商同时支持两种时，用 Claude 选 Anthropic 格式，工具调用更稳定"
        options={FORMATS}
        value={config.apiFormat}
        onChoose={({ value }) => updateAiField('apiFormat', value)}
      />
      <ConfigField
        label={t('ai.apiUrl')}
        placeholder={t('ai.apiUrlPlaceholder')}
        help={t('ai.apiUrlDesc')}
        value={config.apiUrl}
        onChange={(text) => updateAiField('apiUrl', text)}
        onLeave={save}
      />
    </>
  );
}

/**
 * Offers a drop-down where the provider lists models and a free text field where it does not, or
 * where no provider matches. With the models "one" and "two" and a stored "retired", the drop-down
 * has three entries; a stored "two" is not repeated, and an empty model adds no blank entry.
 */
function ModelField({ form }: { readonly form: AiSettingsForm }) {
  const { t } = useI18n();
  const { config, selectedProvider, updateAiField } = form;
  if (!selectedProvider?.models.length) {
    return (
      <ConfigField
        label={t('ai.modelName')}
        placeholder={t('ai.modelPlaceholder')}
        value={config.model}
        onChange={(text) => updateAiField('model', text)}
        onLeave={form.save}
      />
    );
  }
  // The stored model is the one that is asked, also when the provider's list lacks it.
  const names = [...new Set([...selectedProvider.models, config.model])].filter(Boolean);
  return (
    <ChoiceField
      label={t('ai.model')}
      options={names.map((name) => ({ value: name, label: name }))}
      value={config.model}
      onChoose={({ value }) => updateAiField('model', value)}
    />
  );
}

/**
 * The button is disabled without a key, while other gaps are reported when it is pressed.
 */
function TestButton({ config }: { readonly config: AiConfig }) {
  const { t } = useI18n();
  const { isTesting, runTest } = useServiceTest();
  const testAiConnection = () =>
    runTest({
      missing: findMissing(config),
      // Sends the config from the props rather than asking the core to use its stored one, so a
      // key that has just been typed is part of the test.
      ask: () => appBridge.ai.testConnection(config),
      passed: t('ai.connectionTestSuccess'),
      failed: t('ai.connectionTestFailed'),
    });
  return (
    <ActionButton
      disabled={!config.apiKey}
      busy={isTesting}
      onClick={testAiConnection}
      sx={{ justifySelf: 'end' }}
    >
      {t(isTesting ? 'ai.testing' : 'ai.testConnection')}
    </ActionButton>
  );
}

/**
 * Returns the message for the first gap, or undefined when the test may go ahead. The key comes
 * first, so a custom provider lacking both key and address is asked for the key. The address is
 * required only of the custom provider.
 */
function findMissing({ apiKey, provider, apiUrl }: AiConfig): string | undefined {
  if (!apiKey) return translate('ai.enterApiKey');
  return provider === 'custom' && !apiUrl ? translate('ai.enterCustomApiUrl') : undefined;
}
