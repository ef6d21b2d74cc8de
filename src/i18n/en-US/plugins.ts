import type { plugins as chinese } from '../zh-CN/plugins';

export const plugins: typeof chinese = {
  allPlugins: 'All Plugins',
  market: 'Market',
  installed: 'Installed',
  local: 'Local',
  featured: 'Featured',
  productivity: 'Productivity',
  integration: 'Integration',
  insights: 'Insights',
  categories: 'Categories',
};
