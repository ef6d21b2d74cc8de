export interface SiteRule {
  readonly domain: string;
  /** The first that holds something counts. */
  readonly body: readonly string[];
  /** What is written there can be a single sentence. */
  readonly mayBeShort?: boolean;
  /** Pages that show several such texts, all of which are wanted. */
  readonly severalAt?: RegExp;
  readonly title: string;
  readonly author?: string;
}

/** On these sites the extractor tends to lose content. */
const SITE_RULES: readonly SiteRule[] = [
  { domain: 'mp.weixin.qq.com', body: ['#js_content'], title: '#activity-name', author: '#js_name' },
  {
    domain: 'zhihu.com',
    body: ['.Post-RichText', '.RichContent-inner', '.RichText'],
    mayBeShort: true,
    severalAt: /^\/question\/\d+\/?$/,
    title: '.Post-Title, .QuestionHeader-title',
  },
  { domain: 'juejin.cn', body: ['.article-content'], title: '.article-title' },
  { domain: 'sspai.com', body: ['.article-body', '.content'], title: '.title' },
];

export function findSiteRule(host: string): SiteRule | undefined {
  return SITE_RULES.find(({ domain }) => host === domain || host.endsWith(`.${domain}`));
}
