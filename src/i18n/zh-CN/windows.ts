/**
 * Simplified Chinese texts for the waiting, focus and reminder windows; {date} and {count} are
 * slots, while the snooze label spells out ten minutes.
 */
export const windows = {
  databaseWait: '另一个程序正占用着数据库，等它结束后会继续',
  takeoverWait: '正在复制旧版的笔记和文件，可能需要几分钟',
  focus: {
    due: 'DDL · {date}',
    noDue: 'DDL · 未设置',
    backToProgram: '回到 Zezar',
    pause: '暂停',
    resume: '继续专注',
  },
  reminder: {
    due: '截止 · {date}',
    overdue: '已逾期 · {date}',
    noDue: '未设置截止时间',
    more: '另有 {count} 项',
    untitled: '待办事项',
    dismiss: '忽略本次提醒',
    snooze: '10 分钟后',
    open: '在 Zezar 中打开',
    complete: '完成',
  },
};
