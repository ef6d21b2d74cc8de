/*
 * Puts the speech tab together around one settings form, which the header, the tiles and the card
 * of the chosen recogniser share. A change in one part therefore shows in the others. The line at
 * the foot follows the form's running saves.
 */
import { useStore } from 'zustand';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { Caption } from '../shared/texts';
import { CloudSpeechCard } from './CloudSpeechCard';
import { OfflineModelCard } from './OfflineModelCard';
import { RecogniserTiles } from './RecogniserTiles';
import { SpeechHeader } from './SpeechHeader';
import { useOfflineModel } from './useOfflineModel';
import { useRecognitionTest } from './useRecognitionTest';
import { useSttSettings } from './useSttSettings';

/** The tab of speech to text: on this computer, or in the cloud. */
export function SttSettings() {
  const settings = useSttSettings();
  const { form, config } = settings;
  // The selector gives a boolean, not the count, so going from one running save to two does not
  // draw the tab again.
  const isSaving = useStore(form.state, ({ runningSaves }) => runningSaves > 0);
  // Held here, so that work under way outlasts a look at the other recogniser.
  const model = useOfflineModel(form, config.offline);
  // Both cards get the same test, so a recognition begun in one also shows as busy in the other.
  const test = useRecognitionTest();
  return (
    <div>
      <SpeechHeader enabled={config.enabled} onToggle={(enabled) => form.change({ enabled })} />
      <SettingsSectionLabel>识别方式</SettingsSectionLabel>
      <RecogniserTiles value={config.provider} onChange={(provider) => form.change({ provider })} />
      {config.provider === 'offline' ? (
        <OfflineModelCard settings={settings} model={model} test={test} />
      ) : (
        <CloudSpeechCard settings={settings} test={test} />
      )}
      <Caption component="p" aria-live="polite" sx={{ marginTop: '12px', textAlign: 'right' }}>
        {isSaving ? '正在保存…' : '更改自动保存'}
      </Caption>
    </div>
  );
}
