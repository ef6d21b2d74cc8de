// By these words a page says itself what a part of it is for.

/** Boxes that hold nothing but links when these are their names: ways through the site, and its other articles. */
export const MENUS = toNames(
  'nav\\w* menus? submenu breadcrumbs? crumbs? bread position location pagination pager paging pages? toolbar topbar sitemap',
  'sidebar side sidenav aside header masthead top footer foot bottom links? tags? tag-?list categor\\w+ cats? toc relation',
  'relate[ds]? recommend\\w* tuijian hots? hotnews rank\\w* paihang popular trending latest newest more next prev previous',
  'siblings? neighbou?rs? others',
);
/** What a site asks of its readers, and what it offers them in few words. The last are those of forums. */
export const SERVICES = toNames(
  'subscri\\w+ newsletter cookies? consent gdpr log-?in sign-?in sign-?up paywall qr-?code ewm erweima popup modal toast ads? adv',
  'advert\\w* adsense adsbygoogle ad-?box guanggao sponsor\\w* promos? promotion dashang donate outbrain taboola',
  'pls pob vwthd',
);
/** Those with sentences and no links say why a thing is recommended. */
export const OTHERS = toNames('related recommend\\w* tuijian');
/** Their panels can hold a letter to a friend, with the first words of the article. */
export const SHARES = toNames(
  'shares? sharing sharebar bdshare\\w* jiathis\\w* fenxiang addthis\\w* sharedaddy social\\w* sns',
);
export const FOOT = toNames('footer foot bottom btm copyright');
/** "Deprecation-comment" is none. */
export const COMMENTS = toNames(
  'comments (?<![\\w-])comment comment-?list disqus\\w* respond replies reply-?list pinglun liuyan',
);
/** Parts of a talk. */
export const TURNS = toNames('messages? turns? answers?');

/** Above links to other articles. */
export const TO_OTHERS = new RegExp(
  `^(?:${[
    '(?:相关|推荐|热门|热点|延伸|精彩|最新|近期|其他|随机)(?:阅读|新闻|文章|推荐|链接|内容|报道|专题|话题|资讯|帖子|主题|排行|标签|产品|商品|精彩)*',
    '更多(?:阅读|新闻|文章|推荐|内容|精彩)+|猜[你您]喜欢|大家都在看|看了又看|[你您]可能(?:还|也)?(?:感兴趣|喜欢)的?.{0,4}',
    '(?:related|recommended|popular|trending|latest|recent|more)(?: (?:articles?|posts?|stories|reading|news|content|videos?|coverage|items|products))?',
    '(?:recommended|more) (?:for|from) .*|you (?:may|might) also \\w+|read (?:next|more)|most (?:read|popular|viewed)|up next',
  ].join('|')})[\\s:：>»]*$`,
  'i',
);
/** Above what readers say, with their number or whose it is: a manual can have a chapter about comments. */
export const OF_READERS =
  /^(?:(?:全部|最新|热门|精彩|网友|读者|用户)(?:评论|留言|跟帖)[^。]{0,9}|(?:评论|留言|跟帖)[\s(（]*\d+.{0,9}|\d+\s*(?:条评论|comments?|replies|responses|thoughts on .*)|comments? \(\d+\))$/i;
/** Such a line leads to the articles beside this one. */
export const TO_NEIGHBOURS =
  /^[\s«‹<←【[]*(?:[上下前后]一?[篇条页]|[上下]一[章节][\s:：】\]»>→]|(?:prev(?:ious)?|next)(?:\s+(?:page|post|article|chapter|section|story|topic))?\s*(?:[:：»›>→]|$))/i;
/** What can be done with the page. */
export const TOOLS =
  /^[\s【[]*(?:分享[到至]|(?:楼主|沙发|板凳|地板|\d+#)[\s\S]{0,40}发表于|(?:分享|打印(?:本页|文章)?|关闭(?:窗口|本页)?|收藏(?:本文)?|返回(?:顶部|列表|首页)?|字[体号]|扫一扫|微信扫.*|点赞|举报|复制链接|阅读全文|展开全文)(?=[\s:：】\]【[|（(]|$)|(?:(?:share|print|tweet)(?: (?:this|page|article)(?: \w+)?)?|back to top)\s*(?::|$))/i;
export const COPYRIGHT = /ICP备|公网安备|版权所有|all rights reserved|^\s*(?:copyright|©)/i;

/** Each as a whole word: "research" is no search, and "header" no head. */
function toNames(...lines: readonly string[]): RegExp {
  const names = lines.join(' ').split(' ').join('|');
  return new RegExp(`(?<![a-z\\d])(?:${names})\\d*(?![a-z\\d])`, 'i');
}
