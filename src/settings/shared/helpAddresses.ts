import { PROJECT } from '../../../common/projectAddresses';

/** Every page outside the program to which the settings lead. */
export const HELP_ADDRESSES = {
  repository: PROJECT.page,
  /** Where each provider of models hands out keys. */
  apiKeys: {
    openai: 'https://platform.openai.com/api-keys',
    deepseek: 'https://platform.deepseek.com/api_keys',
    qwen: 'https://bailian.console.aliyun.com/?apiKey=1',
    anthropic: 'https://console.anthropic.com/settings/keys',
  },
  presetProviderConsole: `https://www.${PROJECT.nutstoreDomain}/`,
  speechConsole: 'https://console.volcengine.com/speech/app',
} as const;

/** How to get an app password from the provider that sync suggests. */
export const PRESET_PROVIDER_HELP_URL = `https://help.${PROJECT.nutstoreDomain}/?p=2064`;

/** Whether the address stands under a name that is reserved for examples, and so leads nowhere. */
export function isReservedAddress(address: string): boolean {
  return new URL(address).hostname.endsWith('.example');
}

/** Shows a page in the user's own browser. */
export function openAddress(address: string): void {
  appBridge.system.openExternal(address).catch((error) => console.error('打开链接失败:', error));
}
