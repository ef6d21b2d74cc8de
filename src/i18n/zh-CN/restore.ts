/**
 * Simplified Chinese texts shown after a restore, including the names of features left switched
 * off; {path} marks where the safety copy's location goes.
 */
export const restore = {
  done: '备份已恢复',
  failed: '恢复没有完成',
  syncs:
    '云同步已打开：恢复的内容会同步到其他设备，备份之后新建并已同步的笔记和待办会从服务器回来。被替换的文字在笔记的“历史版本”中。',
  safetyCopy: '恢复前的数据库另存在：\n{path}',
  switchedOff: '备份里的这些功能会把你的内容发往这台电脑没有用过的地址或账号，现在都是关闭的：',
  switchOn: '需要时，请在设置中核对地址、重新填写密钥或密码，再打开。',
  assistant: 'AI 助手，和它的自动标题、自动标签、定时任务',
  webSearch: '联网搜索',
  speech: '语音转文字',
  caldav: 'CalDAV 日历',
  googleCalendar: 'Google Calendar',
  proxy: '网络代理',
  widgets: '组件（打开时会请你授权）',
  read: '知道了',
};
