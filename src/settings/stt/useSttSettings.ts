/*
 * Connects the speech settings to the shared config form by giving it a reader, a writer and
 * default values. SOURCE is made once, outside the hook, so each render passes the same object.
 */
import type { SpeechConfig } from '../../../common/types/ai/speech';
import type { ConfigSource } from '../shared/form/ConfigForm';
import { useConfigForm } from '../shared/form/useConfigForm';

export type SttSettingsForm = ReturnType<typeof useSttSettings>;

export const USUAL_CLUSTER = 'volcengine_short_sentence';

const SOURCE: ConfigSource<SpeechConfig> = {
  service: 'stt',
  defaults: {
    enabled: false,
    provider: 'volcengine',
    language: 'auto',
    volcAppId: '',
    volcToken: '',
    volcResourceId: USUAL_CLUSTER,
    offline: { ready: false, busy: false },
  },
  read: () => appBridge.stt.getConfig(),
  write: (config) => appBridge.stt.saveConfig(config),
};

export function useSttSettings() {
  return useConfigForm(SOURCE);
}
