export interface TourStep {
  readonly title: string;
  readonly text: string;
  /** A short closing line. */
  readonly note?: string;
  /** The `data-tour` value of the control that the card points at. */
  readonly target?: string;
  /** The card shows tiles in place of the drawing. */
  readonly features?: boolean;
  /** The tiles are the assistant's whiteboard examples. */
  readonly canvas?: boolean;
}

export const ONBOARDING_STEPS: readonly TourStep[] = [
  {
    title: '你好，欢迎来到 Zezar',
    text: '几步认识你的记录空间。随时可以跳过，之后也能在设置里重新打开。',
    note: '先记下来，再慢慢整理。',
  },
  {
    target: 'notes',
    title: '先把灵感记下来',
    text: '笔记支持 Markdown、图片和录音，也可以切换到画布，让想法自由展开。',
    note: '一句话，也值得被留下。',
  },
  {
    target: 'todo',
    title: '给下一步留个位置',
    text: '把要做的事放进待办，按优先级整理，再用专注计时开始。',
    note: '一次只做一件小事。',
  },
  {
    target: 'calendar',
    title: '让安排落在日历上',
    text: '按日期查看笔记和待办，把计划与当天的记录放在一起。',
    note: '为重要的事情留出时间。',
  },
  {
    target: 'timeline',
    title: '所有记录，一条时间线',
    text: '在时间轴里回看笔记、画布和待办，再用搜索、标签和时间筛选找到它们。',
    note: '不用记住放在哪一天。',
  },
  {
    target: 'ai-quick',
    title: '右上角，随时问 AI',
    text: '点右上角星光按钮，不离开当前页面就能问 AI：做组件、分章节写长文、记住偏好。左侧可进入完整对话，服务与记忆需要先在设置里配置。',
    note: '帮手就在手边，不必打断思路。',
  },
  {
    target: 'settings',
    title: '把这里变成你的样子',
    text: '挑选主题和材质纹理，调整编辑习惯，或设置同步、备份与历史版本。',
    note: '舒服的工具，才会常常打开。',
  },
  {
    target: 'ai-quick',
    canvas: true,
    features: true,
    title: '画布 AI，能做这些',
    text: '打开一篇画布笔记，再点右上角 AI。选个示例，改好描述后发送。',
  },
  { features: true, title: '还有几件，可能正合你意', text: '需要时，到设置里开启或调整。' },
  {
    title: '现在，写下第一句话',
    text: '不必一次学会全部功能。从一篇笔记、一个待办，或今天的灵感开始就好。',
    note: '很高兴，在这里遇见你。',
  },
];
