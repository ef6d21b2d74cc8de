/**
 * Simplified Chinese texts for the app's details, copying debug information and the open source
 * credits.
 */
export const about = {
  appName: 'Zezar',
  description: '笔记与待办，都在你自己的电脑上',
  version: '版本',
  githubRepo: 'GitHub 仓库',
  copyDebugInfo: '复制调试信息',
  copyDebugInfoSuccess: '调试信息已复制',
  copyDebugInfoFailed: '复制调试信息失败',
  copyright: '© Zezar',
  openSourceLicenses: '开源许可',
  openSourceDesc: '本应用基于以下开源项目构建，在此表示感谢。',
};
