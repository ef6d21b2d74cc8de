// By these words a page says itself what a part of it is for.

/** Boxes above and below a text. */
export const NAMES = toNames(
  'nav\\w* menus? breadcrumbs? crumbs? pagination pager tags? tag-?list toolbar',
  'footer foot bottom btm copyright relate[ds]? recommend\\w* tuijian hot\\w* rank\\w*',
  'shares? sharing fenxiang \\w*share social\\w* qr-?code dashang no-?print',
  'subscri\\w+ newsletter log-?in sign-?up popup modal ads? adv advert\\w* guanggao sponsor\\w* promo\\w*',
);
export const TAGS = toNames('(?:post-?)?tags? tag-?list');
/** What readers say. */
export const COMMENTS = toNames('comments? comment-?list disqus\\w* respond pinglun liuyan guest-?book\\w*');
/** Who has written a text, and when. */
export const META = toNames('meta\\w* dates? bylines? authors?');
/** In a forum, who says it. */
export const SPEAKER = toNames('pls post-?profile user-?info');
export const ADVERT = /^(?:advertisement|广告)/i;
/** Lines beside a title, with what can be done there. */
export const BYLINE =
  /^\d{4}\s?[-年/.]|字[体号]|收藏|打印|分享|举报|跟贴|点赞|^(?:by|posted|published|updated)\s|来源|作者|编辑|记者|阅读|浏览|点击|发[布表]|min(?:utes)? read/iu;
/** Above links to other articles. */
export const TO_OTHERS = new RegExp(
  `^(?:${[
    '(?:热门|热点|精彩|(?:相关|推荐|热门|热点|延伸|精彩|最新|近期|其他|随机)(?:阅读|新闻|文章|推荐|内容|报道|专题|话题|资讯|帖子|主题|排行|标签|产品|商品|精彩)+)',
    '更多(?:阅读|新闻|文章|推荐|内容|精彩)+|猜[你您]喜欢|.{2,12}(?:也喜欢|还[看买]了?)|大家都在看|看了又看|[你您]可能(?:还|也)?(?:感兴趣|喜欢)的?.{0,4}',
    'related|popular|trending|(?:related|similar|recommended|popular|trending|latest|recent|more) (?:articles?|posts?|stories|reading|news|content|videos?|coverage|items|products)',
    'share(?: this.*)?|分享到?|(?:recommended|more) (?:for|from) .*|.{2,30} also (?:like|view|b[ou]|read|enjoy)\\w*|read (?:next|more)|(?:most|recently) (?:read|popular|viewed).*|up next',
  ].join('|')})[\\s:：>»]*$`,
  'i',
);
/** Above their words. */
export const READERS =
  /^(?:(?:全部|最[新热]|热门|精彩|网友|读者|用户)(?:评论|留言|跟帖)[^。]{0,9}|.{0,4}(?:评论|留言|跟帖)[\s(（]*\d+.{0,9}|\d+\s*(?:条评论|comments?|responses|thoughts on .*)|(?:comments?|responses|replies|\w*mentions|reviews) \(\d+\))$/i;
export const ANSWERS = /^\d+\s*(?:条回复|个?回答|answers?|replies)(?!\p{L})/iu;
/** What can be pressed. */
export const TOOLS =
  /^[\s«‹<←【[]*(?:[上下前后]一?[篇条页章]|(?:prev(?:ious)?|next)(?:\s+\p{L}+)?\s*(?:[:：»›>→]|$)|分享[到至]|打印|关闭|收藏|返回|举报|back to top|share\b)/iu;
export const COPYRIGHT =
  /^\s*本站(?:所有|内容)|ICP备|公网安备|版权所有|(?:禁止|不得|谢绝)转载|转载请|all rights reserved|^\s*(?:copyright|©)/i;

/** Each as a whole word: "research" is no search, and "header" no head. */
function toNames(...lines: readonly string[]): RegExp {
  const names = lines.join(' ').split(' ').join('|');
  return new RegExp(`(?<![a-z\\d])(?:${names})\\d*(?![a-z\\d])`, 'i');
}
