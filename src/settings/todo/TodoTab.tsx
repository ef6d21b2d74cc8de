import { PrefChoiceRow, PrefSwitchRow } from '../shared/prefRows';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';

export function TodoTab() {
  return (
    <>
      <SettingsSectionLabel first>待办页</SettingsSectionLabel>
      <PrefChoiceRow
        name="todoDefaultView"
        primary="默认视图"
        secondary="四象限按重要 / 紧急分组；专注视图适合一项一项做"
        options={[
          { value: 'quadrant', label: '四象限' },
          { value: 'focus', label: '专注' },
        ]}
      />
      <PrefChoiceRow
        name="todoSortBy"
        primary="默认排序"
        secondary="侧栏待办列表的排列方式"
        options={[
          { value: 'priority', label: '优先级' },
          { value: 'dueDate', label: '截止日期' },
          { value: 'createdAt', label: '创建日期' },
        ]}
      />
      <PrefSwitchRow
        name="todoShowCompleted"
        primary="显示已完成的待办"
        secondary="打开待办页时默认显示已经完成的事项"
      />

      <SettingsSectionLabel>新建待办</SettingsSectionLabel>
      <PrefChoiceRow
        name="todoDefaultDue"
        primary="默认截止日期"
        secondary="新建待办时自动填上的截止日期，之后可以改"
        options={[
          { value: 'none', label: '不设置' },
          { value: 'today', label: '今天' },
        ]}
      />
    </>
  );
}
