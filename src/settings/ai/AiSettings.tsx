/*
 * Assembles the assistant's tab from its sections around one shared form. The form is created here
 * and handed down, so every section edits the same config and a change in one is seen by the
 * others. The overview at the top can also toggle settings and jump to the model section.
 */
import Box from '@mui/material/Box';
import { AdvancedSection } from './AdvancedSection';
import { AutoOrganiseSection, CanvasSection, EntrySection } from './habitSections';
import { ModelSection } from './ModelSection';
import { AiAgentHero } from './overview/AiAgentHero';
import { AiCapabilityList } from './overview/AiCapabilityList';
import { fadedSx, goToSection, MODEL_SECTION } from './sections';
import { ScheduledTaskList } from './tasks/ScheduledTaskList';
import { useAiSettings } from './useAiSettings';
import { WebSearchSection } from './WebSearchSection';

/** The assistant's tab: what it can do, the model behind it, and its habits. */
export function AiSettings() {
  // Call this hook once for the tab: a section that made its own form would not share this object.
  const form = useAiSettings();
  const { config, ready, updateAiField } = form;
  // Only the capability list and the scheduled tasks receive this style directly. The model
  // section does not, so it stays at full strength for setting up a model before the assistant is
  // switched on.
  const disabledSx = fadedSx(!config.enabled);
  return (
    <div>
      <AiAgentHero
        enabled={config.enabled}
        ready={ready}
        providerName={form.selectedProvider?.name}
        model={config.model}
        onToggle={(isOn) => updateAiField('enabled', isOn)}
        onConfigure={() => goToSection(MODEL_SECTION)}
      />
      <Box sx={disabledSx}>
        <AiCapabilityList ready={ready} toggles={config} onToggle={updateAiField} />
      </Box>
      <ModelSection form={form} />
      <WebSearchSection form={form} />
      <CanvasSection form={form} />
      <ScheduledTaskList disabledSx={disabledSx} />
      <AutoOrganiseSection form={form} />
      <EntrySection />
      <AdvancedSection form={form} />
    </div>
  );
}
