/*
 * Lays out the editor's settings as labelled sections of rows and keeps no state of its own. The
 * word count, reading time, font size and width rows are handed the setting's name and their
 * texts, so reading and saving lie with the row components. The editor mode goes another way: its
 * row takes the value from the store and passes the choice to `saveSetting` itself.
 * EditorMenuCustomizer comes last and saves through its own menu settings instead of the settings
 * page.
 */
import Alert from '@mui/material/Alert';
import { useI18n } from '../../i18n/translate';
import { InlineCodeIcon, PreviewIcon } from '../../icons/commandIcons';
import { useStore } from '../../store/useStore';
import { SegmentsRow } from '../shared/choiceRows';
import { PrefChoiceRow, PrefSwitchRow } from '../shared/prefRows';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { useSettingsPage } from '../shared/useSettingsPage';
import { EditorMenuCustomizer } from './customizer/EditorMenuCustomizer';
import { HistoryRows } from './HistoryRows';

export function EditorTab() {
  const { t } = useI18n();
  return (
    <>
      <SettingsSectionLabel first>编辑</SettingsSectionLabel>
      <EditorModeRow />

      <SettingsSectionLabel>历史版本</SettingsSectionLabel>
      <HistoryRows />

      <SettingsSectionLabel>正文统计</SettingsSectionLabel>
      <PrefSwitchRow name="editorShowWordCount" primary="显示字数" secondary="在笔记右下角显示字数" />
      <PrefSwitchRow
        name="editorShowReadingTime"
        primary="显示阅读时长"
        secondary="在笔记右下角显示预计阅读分钟数，按每分钟约 400 字估算"
      />

      <SettingsSectionLabel>排版</SettingsSectionLabel>
      <PrefChoiceRow
        name="editorFontSize"
        primary="正文字号"
        secondary="笔记正文的文字大小，标题按比例跟着变化"
        options={[
          { value: 'small', label: '小' },
          { value: 'standard', label: '标准' },
          { value: 'large', label: '大' },
        ]}
      />
      <PrefChoiceRow
        name="editorWidth"
        primary="内容宽度"
        secondary="宽屏上限制正文宽度并居中，长文读起来更舒服"
        options={[
          { value: 'full', label: '铺满' },
          { value: 'readable', label: '适合阅读' },
        ]}
      />

      <Alert role="note" severity="info" sx={{ marginTop: '16px' }}>
        {t('settings.editorWarning')}
      </Alert>
      <EditorMenuCustomizer />
    </>
  );
}

/**
 * Being a component of its own, it subscribes to `editorMode` alone, so a change of mode doesn't
 * by itself render the whole tab again.
 */
function EditorModeRow() {
  const { t } = useI18n();
  const { saveSetting } = useSettingsPage();
  // No local copy is kept: the selected segment moves when `editorMode` changes in the store, not
  // by the press itself.
  const mode = useStore((state) => state.editorMode);
  return (
    <SegmentsRow
      primary={t('settings.editorMode')}
      secondary={t('settings.editorModeDesc')}
      options={[
        { value: 'markdown', label: t('settings.editorMarkdown'), icon: InlineCodeIcon },
        { value: 'wysiwyg', label: t('settings.editorWysiwyg'), icon: PreviewIcon },
      ]}
      value={mode}
      onChange={(chosen) => saveSetting('editorMode', chosen)}
    />
  );
}
