/*
 * Stacks the rows for starting, for the window and for the language under their labels. The
 * language row lives here and shows the page model's value; a choice goes back through the model's
 * save path, which changes the texts before the write is answered.
 */
import { SUPPORTED_LANGUAGES } from '../../i18n/languages';
import { useI18n } from '../../i18n/translate';
import { SegmentsRow } from '../shared/choiceRows';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { useSetting, useSettingsPage } from '../shared/useSettingsPage';
import { StartRows } from './StartRows';
import { WindowRows } from './WindowRows';

export function GeneralTab() {
  return (
    <>
      <SettingsSectionLabel first>启动</SettingsSectionLabel>
      <StartRows />
      <SettingsSectionLabel>窗口</SettingsSectionLabel>
      <WindowRows />
      <SettingsSectionLabel>语言</SettingsSectionLabel>
      <LanguageRow />
    </>
  );
}

/**
 * Languages are offered under their own names, so they can be found whatever language is shown.
 * The code is what gets saved.
 */
function LanguageRow() {
  const { t } = useI18n();
  const { saveSetting } = useSettingsPage();
  return (
    <SegmentsRow
      primary={t('settings.language')}
      secondary={t('settings.languageDesc')}
      options={SUPPORTED_LANGUAGES.map(({ code, nativeName }) => ({ value: code, label: nativeName }))}
      value={useSetting('language')}
      onChange={(code) => saveSetting('language', code)}
    />
  );
}
