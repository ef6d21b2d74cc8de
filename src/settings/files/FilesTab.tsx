/*
 * Lays out the settings for the note list, for files opened from outside and for attachments, in
 * three labelled groups. It holds no state and passes no handlers: the preference rows are told
 * just a name, and the file type and attachment rows are given nothing at all, so reading and
 * saving happen inside the rows.
 */
import { PrefChoiceRow, PrefSwitchRow } from '../shared/prefRows';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { AttachmentLimitRow } from './AttachmentLimitRow';
import { FileTypeAssociations } from './FileTypeAssociations';

export function FilesTab() {
  return (
    <>
      <SettingsSectionLabel first>笔记列表</SettingsSectionLabel>
      <PrefSwitchRow
        name="noteListPreview"
        primary="显示正文预览"
        secondary="在标题下面显示一行正文；关掉后列表更紧凑"
      />
      <PrefChoiceRow
        name="noteListTime"
        primary="时间显示"
        secondary="「3 分钟前」或具体的日期和时间"
        options={[
          { value: 'relative', label: '相对时间' },
          { value: 'absolute', label: '具体日期' },
        ]}
      />

      <SettingsSectionLabel>用 Zezar 打开的文件</SettingsSectionLabel>
      <FileTypeAssociations />
      <PrefChoiceRow
        name="externalFileMode"
        primary="打开外部文件时"
        secondary="只读文件总是以预览打开"
        options={[
          { value: 'preview', label: '先预览' },
          { value: 'edit', label: '直接编辑' },
        ]}
      />

      <SettingsSectionLabel>附件</SettingsSectionLabel>
      <AttachmentLimitRow />
    </>
  );
}
