const zh = {
  pin: '窗口置顶',
  unpin: '取消置顶',
  minimize: '最小化',
  maximize: '最大化/还原',
  close: '关闭',
  tagline: '笔记与待办，都在你自己的电脑上',
  version: '版本',
  platform: '系统',
  colorMode: '颜色模式',
  light: '浅色',
  dark: '深色',
};

const en: typeof zh = {
  pin: 'Always on top',
  unpin: 'Stop keeping on top',
  minimize: 'Minimize',
  maximize: 'Maximize/Restore',
  close: 'Close',
  tagline: 'Notes and todos, on your own computer',
  version: 'Version',
  platform: 'System',
  colorMode: 'Colour mode',
  light: 'Light',
  dark: 'Dark',
};

export const isChinese = /^zh\b/i.test(navigator.language);

/** The page's texts in the user's language. */
export const texts = isChinese ? zh : en;
