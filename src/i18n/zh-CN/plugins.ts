/**
 * Simplified Chinese names for the plugin tabs and categories.
 */
export const plugins = {
  allPlugins: '全部插件',
  market: '市场',
  installed: '已安装',
  local: '本地',
  featured: '精选',
  productivity: '生产力',
  integration: '集成',
  insights: '洞察',
  categories: '分类',
};
