/**
 * Gives the English labels for lists of plugins and their categories.
 */
export const plugins = {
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
