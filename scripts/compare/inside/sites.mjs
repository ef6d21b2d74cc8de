// Pages after the habits of many sites. `keep` marks what a reader came for, `drop` what stands around it.
const ZH =
  `市民在河边散步时发现水质比去年明显好转 工作人员每周两次检测溶解氧和氨氮 沿岸的十二家工厂已经接入新的管网 志愿者把收集的数据公布在公开平台上 专家认为恢复水草还需要两到三年时间 学校组织学生记录鸟类迁徙的路线 居民希望步道能连到地铁站的出口 夜间照明改用了不影响昆虫的暖色灯 施工期间临时道路会分段开放 去年的汛期曾经暴露出排水的短板 设计方案在社区公示了三十天 最终选择了造价较低的生态护坡 老人们建议多设几处带靠背的座椅 孩子们最喜欢浅滩旁的观察台 预算的四成来自省里的专项资金 验收报告预计明年三月提交`.split(
    ' ',
  );
/**
 * Twelve sentences, parted by '|' because they hold blanks themselves; the Chinese phrases hold
 * none, so there a blank is enough. They end without a full stop, since en() puts '. ' between
 * them and closes the last one itself. Each has at least nine words, so title() can cut six from
 * any of them and still have only a part. They go into the HTML unescaped and must stay free of
 * '<' and '&'. Adding or removing one changes the remainder in pick(), and with it nearly all
 * English text on the pages.
 */
const EN =
  `The council approved the new cycle route after two years of debate|Engineers found that the old bridge could carry twice the expected load|Residents had asked for quieter paving near the school|A second phase will connect the harbour with the northern suburbs|The budget covers lighting, drainage and a row of young lime trees|Critics said the plan ignored deliveries to small shops|In the first month the counters recorded nine thousand riders|The team published its measurements so that others could repeat them|Rain gardens slow the water before it reaches the river|Nobody had expected the market to move so quickly|The architect kept the iron columns and replaced the roof|Volunteers now meet every Saturday to repair donated bicycles`.split(
    '|',
  );
/**
 * One counter for all the helpers below, and for the templates that write seed++ into an href
 * themselves. It starts at 0 when the module loads and is never set back, so each run builds the
 * same pages, and a text depends on how many numbers were used up before it. In the first page the
 * menu takes 0 to 9, the heading 10 and 11, and the first paragraph starts at 12. One more call
 * anywhere therefore shifts the text of everything built after it.
 */
let seed = 0;
/**
 * Goes round the list and doesn't draw at random. Both languages share the counter, so at seed 20
 * the next Chinese phrase is entry 4 (20 % 16), while an English sentence would be entry 8 (20 %
 * 12). Calls that follow each other directly get neighbouring entries; a sentence thus repeats no
 * phrase as long as it asks for no more than the list holds, and the longest here asks for 12 of
 * 16. The list must not be empty: the remainder would be NaN and the page would read "undefined".
 */
const pick = (list) => list[seed++ % list.length];
/**
 * A letter and a number from the same seed: 0 gives a0, 25 gives z25, 26 gives a26. The letter is
 * worked out before seed++ moves on, so both parts agree. Phrases come round again after sixteen
 * calls, and readSites looks for a marked text anywhere in the Markdown; without this tail, a link
 * to be dropped could be found in a paragraph that rightly stayed. It has to consist of letters
 * and digits, because toLetters removes all other characters before the search. As the counter
 * only grows, no number comes twice.
 */
const id = () => `${String.fromCharCode(97 + (seed % 26))}${seed++}`;
/**
 * Takes n phrases and then an id, so a call uses up n + 1 numbers. At seed 14, zh(3) joins entries
 * 14, 15 and 0 with '，' and ends in （r17）。, leaving the seed at 18. The phrases must be picked
 * before the id is made, which the left-to-right order of the template ensures. The length is what
 * the pages play with: 'short news' has a single paragraph of four phrases beside twelve links,
 * and in 'discuz' the first post has nine and five phrases while the replies have two.
 */
const zh = (n = 6) => `${Array.from({ length: n }, () => pick(ZH)).join('，')}（${id()}）。`;
/**
 * Takes n sentences and an id, n + 1 numbers in all. At seed 11, en() gives entry 11, then entry
 * 0, and ends in (n13). The round brackets outlive the removal of link targets in listFaults,
 * since that only takes brackets that directly follow a ']'. In 'wordpress' the reader comments
 * are en(4), twice as long as the paragraphs of the post, and each sits in an article element of
 * its own, so neither length nor tag tells the post from what is said about it.
 */
const en = (n = 2) => `${Array.from({ length: n }, () => pick(EN)).join('. ')} (${id()}).`;
/**
 * Uses two numbers, one for the words and one for the id. At seed 4, 'en' gives "The budget covers
 * lighting, drainage and f5"; any other value, or none, gives the whole Chinese phrase with f5
 * right behind it. The id does the real work here: the first six words alone are also the start of
 * a sentence that a paragraph may hold, and the search would find them there and report a dropped
 * link as having come. With f5 behind them they match no such sentence, which goes on with its
 * seventh word.
 */
const title = (lang) =>
  lang === 'en' ? `${pick(EN).split(' ').slice(0, 6).join(' ')} ${id()}` : `${pick(ZH)}${id()}`;
/**
 * Marks what has to arrive. The blank before data-keep is needed, because readSites takes the
 * marks out together with it before the page is read; only the copy for judging still has them.
 * The text is put in as HTML and may hold tags. It is looked for as one unbroken run of letters
 * and digits: '附件1：' with a link '招生计划表' becomes 附件1招生计划表, and so does its Markdown once the
 * target is gone. Anything that lands in between makes it MISSING, so small elements are better
 * marked than large ones.
 */
const k = (tag, text, more = '') => `<${tag} data-keep ${more}>${text}</${tag}>`;
/**
 * Marks what must stay out; it is reported as CAME only if its whole text is found. The text needs
 * at least one letter or digit, since an empty run of letters is found in any Markdown. What has
 * neither mark is not judged, such as dates, bylines and many main headings. The line with the
 * editor's name in 'portal' is built here and then loses its mark through replace(), so it may
 * come or not. Further attributes go in as they are, for instance an href or a class.
 */
const d = (tag, text, more = '') => `<${tag} data-drop ${more}>${text}</${tag}>`;
/**
 * Takes the function and not a text, so that each paragraph gets new words and its own id. The
 * first call, ps(3) in 'portal', starts at seed 12 and uses seven numbers for each paragraph,
 * which end in （s18）, （z25） and （g32）. Each paragraph has its own mark, so losing one of eight
 * gives one MISSING line and not a report on the whole article. All get the default length and all
 * are to be kept; paragraphs of another length, or ones to be dropped, are written with zh() or
 * en() in the page itself.
 */
const ps = (n, text = zh) => Array.from({ length: n }, () => k('p', text())).join('\n');
/**
 * Each item uses three numbers: one for the address and two for the title. At seed 0 the first
 * item leads to /n/0.html and reads as entry 1 with c2 behind it. Only the items are returned; the
 * list around them is up to the page, and some put them straight into a nav or header. The links
 * are marked to be dropped without exception, so lists of links that belong to an article are
 * written out by hand with data-keep, like 参见 in 'mediawiki' or 相关配置 in 'vuepress'.
 */
const links = (n, lang = 'zh', tag = 'li') =>
  Array.from(
    { length: n },
    () => `<${tag}><a data-drop href="/n/${seed++}.html">${title(lang)}</a></${tag}>`,
  ).join('');
/**
 * Makes one link for each word and uses one number for each, for the address alone: at seed 30,
 * three words lead to /c/30/, /c/31/ and /c/32/. The added 栏目 keeps the search honest. The menu of
 * 'csdn' has the word 社区, which also stands in the phrase 设计方案在社区公示了三十天; without the ending, a
 * paragraph with that phrase would count as the menu having come. The words must be parted by
 * exactly one blank, since a second one would add a link that reads just 栏目.
 */
const menu = (words) =>
  words
    .split(' ')
    .map((word) => `<li><a data-drop href="/c/${seed++}/">${word}栏目</a></li>`)
    .join('');
/**
 * Ten words, so each page that uses them spends ten numbers before its own text begins. The first
 * page is among them, which means that a word more or less changes the text of all pages. Changing
 * a word for another leaves the count as it is. The pages put this menu into a plain div and not
 * into a nav element; in some the class says nav, in 'odd names' it says nothing, so there only
 * the short links themselves show that it is a menu.
 */
const MENU = '首页 国内 国际 财经 体育 科技 汽车 房产 教育 健康';
/**
 * Answers the same shape as the pages that readSites loads from its folder, so that one loop takes
 * both; the name labels the notes. A body that starts with '<body' is used as it is, which lets
 * 'wordpress' and 'readthedocs' set classes on that element; with a blank in front it would be
 * wrapped in a second one. The charset is stated because the importer gets the page as UTF-8
 * bytes, while the clipper gets a string. Without a heading the title is the name with 站, as in
 * portal站, and then says nothing about the article.
 */
const page = (name, body, heading = `${name}站`) => ({
  name,
  html: `<!DOCTYPE html><html><head><meta charset="utf-8"><title>${heading}</title></head>${body.startsWith('<body') ? body : `<body>${body}</body>`}</html>`,
});
/**
 * A new Chinese title at each call, with no tag and no mark, so the page decides what it counts
 * as. In 'portal' it is the main heading, which isn't judged; around 上一篇 and 下一篇 it stands in
 * links to be dropped; in 'questions' it is a heading to be kept. It has to be a function: a fixed
 * string would give the heading and the links the same words, and a link that was rightly dropped
 * would be found in the heading. The first call, at seed 10, ends in l11.
 */
const t = () => title('zh');

/**
 * Built once, from top to bottom, when the module loads. A new page at the end leaves the others
 * as they are; one put in between gives new words to those after it. Many pages set names against
 * content: in 'commentary' the article itself sits in comment-content, 'docusaurus' and
 * 'readthedocs' have sections with the ids comments, login and share that must stay, and 'news
 * with boxes' has one aside to keep among others to drop. 'index' marks only its menu, so its list
 * of entries is noted but not judged.
 */
export const sites = [
  page(
    'portal',
    `<div class="top-bar"><ul>${menu(MENU)}</ul></div><div class="wrap"><div class="left"><h1>${t()}</h1>
    <div class="info"><span>2024年03月02日 08:12</span> <span>来源：河边日报</span></div>
    <div id="artibody" class="article">${ps(3)}<p class="pic"><img data-keep src="/a.jpg"></p>${k('p', '图为改造后的步道', 'class="img-desc"')}${ps(3)}
    ${d('p', '（责任编辑：王某）', 'class="editor-x"').replace('data-drop', '')}</div>
    <div class="share-box">${d('span', '分享到：')}<a data-drop href="http://w.cn">新浪微博</a><a data-drop href="http://q.cn">QQ空间</a></div>
    <div class="xgxw">${d('h3', '相关新闻')}<ul>${links(6)}</ul></div>
    <div class="comment-area">${d('h3', '网友评论')}${d('p', zh(2), 'class="comment-text"')}${d('p', zh(2), 'class="comment-text"')}</div></div>
    <div class="right"><div class="box">${d('h3', '热点排行')}<ul>${links(8)}</ul></div><div class="box">${d('h3', '视频')}${d('p', '精选视频，每天更新，带你看世界。')}</div></div></div>
    <div class="foot">${d('p', '关于我们 | 联系方式 | 版权所有 河边日报社 京ICP备00000000号')}</div>`,
  ),
  page(
    'authority',
    `<div class="header"><img src="/logo.png"><ul class="menu">${menu('机构概况 新闻中心 政务公开 办事服务 互动交流 专题专栏')}</ul></div>
    <div class="position">${d('span', '当前位置：')}<a data-drop href="/">网站首页</a> &gt; <a data-drop href="/tz/">通知公告栏</a></div>
    <div class="content"><h1>关于开展河道巡查工作的通知</h1><div class="ly"><span>发布时间：2024-03-02</span> <span>${d('span', '字体：【大 中 小】')}</span> ${d('a', '【打印本页】', 'href="javascript:print()"')}</div>
    <div id="zoom">${k('p', '各区水务局、各有关单位：')}${ps(4)}${k('p', '市水务局')}${k('p', '2024年3月2日')}</div>
    <div class="fj">${k('p', '附件：')}<ul><li><a data-keep href="/files/1.docx">巡查登记表.docx</a></li><li><a data-keep href="/files/2.xls">责任分工.xls</a></li></ul></div>
    <div class="page-next"><p>上一篇：<a data-drop href="/1.html">${t()}</a></p><p>下一篇：<a data-drop href="/2.html">${t()}</a></p></div></div>
    <div class="links">${d('h3', '友情链接')}<ul>${links(10)}</ul></div>
    <div class="footer">${d('p', '主办单位：市水务局 地址：河滨路一号 技术支持：某某公司 备案号：京ICP备00000001号 京公网安备 1101号')}</div>`,
    '市水务局',
  ),
  page(
    'authority in tables',
    `<table width="1000" align="center"><tr><td>${'首页 机构 新闻 公开 服务'
      .split(' ')
      .map((w) => `<a data-drop href="/${w}">${w}频道</a>`)
      .join(' | ')}</td></tr></table>
    <table width="1000" align="center"><tr><td width="200" valign="top"><table>${Array.from({ length: 12 }, () => `<tr><td><a data-drop href="/x${seed++}">${t()}</a></td></tr>`).join('')}</table></td>
    <td valign="top"><table width="100%"><tr><td align="center"><b>关于二〇二四年春季招生的公告</b></td></tr><tr><td align="center">2024-03-02 点击：321</td></tr>
    <tr><td class="xwnr">${ps(5)}${k('p', '附件1：<a href="/d/3.pdf">招生计划表</a>')}</td></tr><tr><td>${d('a', '【关闭窗口】', 'href="javascript:close()"')}</td></tr></table></td></tr></table>
    <table width="1000" align="center"><tr><td>${d('span', '版权所有：某某学校 地址：学院路 电话：010-0000000')}</td></tr></table>`,
    '某某学校',
  ),
  page(
    'university',
    `<div class="wp_nav"><ul>${menu('学校概况 机构设置 人才培养 科学研究')}</ul></div><div class="main"><form name="_newscontent_fromname"><div class="content-title"><h3>关于举办讲座的通知</h3><i>2024年03月02日 15:20  点击：[<span>12</span>]</i></div>
    <div id="vsb_content"><div class="v_news_content">${ps(4)}</div></div><div id="div_vote_id"></div><ul style="list-style-type:none;"><li>${k('span', '附件【<a href="/system/_content/download.jsp?urltype=news&id=1">讲座安排表.docx</a>】已下载<span>8</span>次')}</li></ul>
    <p>${d('span', '上一条：')}<a data-drop href="1.htm">${t()}</a></p><p>${d('span', '下一条：')}<a data-drop href="2.htm">${t()}</a></p></form></div><div class="foot">${d('p', 'Copyright © 某某大学 All Rights Reserved')}</div>`,
    '关于举办讲座的通知-某某大学',
  ),
  page(
    'short news',
    `<div class="nav"><ul>${menu(MENU)}</ul></div><div class="main"><div class="article"><h1>${t()}</h1><div class="text">${k('p', zh(4))}</div></div>
    <div class="side"><h3 data-drop>最新文章</h3><ul>${links(12)}</ul></div><div class="login-box"><form><p data-drop>登录后查看更多精彩内容</p><input type="password"></form></div></div>`,
  ),
  page(
    'wordpress',
    `<body class="single has-sidebar"><header id="masthead" class="site-header"><a data-drop href="/">A small blog</a><nav><ul>${links(5, 'en')}</ul></nav></header>
    <div id="content" class="site-content"><div id="primary"><main id="main"><article class="post type-post category-news"><header class="entry-header"><h1 class="entry-title">Notes on a bridge</h1><div class="entry-meta">Posted on March 2 by Ann</div></header>
    <div class="entry-content">${ps(5, en)}<figure class="wp-caption"><img data-keep src="/b.jpg"><figcaption data-keep>The iron columns in May</figcaption></figure>${k('blockquote', `<p>${en()}</p>`)}${ps(2, en)}
    <div class="sharedaddy sd-sharing-enabled">${d('h3', 'Share this:')}<ul><li><a data-drop href="?share=t">Click to share on Twitter</a></li></ul></div>
    <div id="jp-relatedposts" class="jp-relatedposts">${d('h3', 'Related')}<p><a data-drop href="/r">${title('en')}</a></p></div></div>
    <footer class="entry-footer"><span>Tags: <a data-drop href="/tag/a">bridges today</a></span></footer></article>
    <nav class="post-navigation"><a data-drop href="/p">Previous post about rain</a></nav>
    <div id="comments" class="comments-area"><h2 class="comments-title" data-drop>3 thoughts on "Notes on a bridge"</h2><ol class="comment-list">${Array.from({ length: 6 }, () => `<li class="comment"><article class="comment-body"><b>Bob</b>${d('p', en(4))}</article></li>`).join('')}</ol></div></main></div>
    <aside id="secondary" class="widget-area"><section class="widget">${d('h2', 'Recent posts')}<ul>${links(5, 'en')}</ul></section><section class="widget widget_text">${d('p', 'I write about bridges, rivers and the people who look after them, since 2009.')}</section></aside></div>
    <footer class="site-footer">${d('p', 'Proudly powered by a machine')}</footer></body>`,
    'Notes on a bridge – A small blog',
  ),
  page(
    'discuz',
    `<div id="hd"><div id="nv"><ul>${menu(MENU)}</ul></div></div><div id="ct"><div id="postlist"><h1 class="ts"><span id="thread_subject">求助：水泵不转</span></h1>
    ${Array.from({ length: 4 }, (_, at) => `<div id="post_${at}"><table class="plhin"><tr><td class="pls"><div class="authi"><a data-drop href="/u/${at}">用户昵称${id()}</a></div><p>${d('em', '注册时间很久')}</p></td><td class="plc"><div class="pi"><em>发表于 2024-3-2</em></div><div class="pct"><div class="pcb"><div class="t_fsz"><table><tr><td class="t_f">${k('span', zh(at ? 2 : 9))}<br><br>${at ? '' : k('span', zh(5))}</td></tr></table></div></div></div></td></tr></table></div>`).join('')}</div></div>
    <div id="ft">${d('p', 'Powered by X')}</div>`,
    '求助：水泵不转 - 水泵论坛',
  ),
  page(
    'shop',
    `<div class="site-nav"><ul>${menu('女装 男装 家电 手机')}</ul></div><div class="crumb"><a data-drop href="/">全部商品分类</a></div><div class="product"><div class="gallery"><img src="/p1.jpg"></div><div class="buy"><h1>静音水泵 40W</h1><p class="price">¥129.00</p></div></div>
    <div class="detail"><div class="tab-con"><h2>商品介绍</h2>${ps(4)}<table class="spec"><tr><th data-keep>功率</th><td data-keep>40 瓦</td></tr><tr><th data-keep>扬程</th><td data-keep>3.2 米</td></tr><tr><th data-keep>噪音</th><td data-keep>小于 28 分贝</td></tr></table><p><img data-keep src="/d1.jpg"></p><p><img data-keep src="/d2.jpg"></p></div></div>
    <div class="recommend"><h3 data-drop>看了又看</h3><ul>${links(8)}</ul></div>`,
  ),
  page(
    'recipe',
    `<nav><ul>${links(4, 'en')}</ul></nav><main><article><h1>Lemon barley soup</h1>${ps(2, en)}<div class="wprm-recipe-container"><div class="wprm-recipe"><h2 data-keep>Lemon soup</h2><div class="ingredients"><h3 data-keep>Ingredients</h3><ul><li data-keep>200 g barley</li><li data-keep>2 lemons</li><li data-keep>1 onion</li></ul></div>
    <div class="instructions"><h3 data-keep>Instructions</h3><ol><li data-keep>${en()}</li><li data-keep>${en()}</li></ol></div><div class="nutrition"><h3 data-keep>Nutrition</h3><span data-keep>Calories: 210</span></div></div></div>${ps(1, en)}</article>
    <section class="related-posts"><h2 data-drop>You may also like</h2><div class="grid">${Array.from({ length: 3 }, () => `<div class="card"><a href="/x${seed++}"><img src="/c.jpg"><h3 data-drop>${title('en')}</h3></a><p data-drop>${en(1)}</p></div>`).join('')}</div></section></main>`,
    'Lemon barley soup | Kitchen',
  ),
  page(
    'medium',
    `<div id="root"><div class="a b"><div class="metabar"><a data-drop href="/">Open in app now</a><a data-drop href="/s">Sign up today</a></div><article><div class="c"><div class="d"><section><div><div class="ab"><div class="ch"><h1 class="pw-post-title">On rain gardens</h1>${ps(6, en)}<figure class="ml"><div><picture><img data-keep src="/m.png"></picture></div><figcaption data-keep>Water waits here</figcaption></figure><h2 data-keep>What we learned</h2>${ps(3, en)}</div></div></div></section></div></div></article>
    <footer><div>${d('p', '120 claps and many responses here')}</div></footer><div class="e"><h2 data-drop>More from Ann and Better Cities</h2>${Array.from({ length: 4 }, () => `<div class="f"><article><a href="/q${seed++}"><h2 data-drop>${title('en')}</h2><h3 data-drop>${en(1)}</h3></a></article></div>`).join('')}</div></div></div>`,
    'On rain gardens. What we learned | by Ann',
  ),
  page(
    'csdn',
    `<div id="csdn-toolbar"><ul>${menu('博客 下载 学习 社区')}</ul></div><div class="main_father"><div class="container" id="mainBox"><main><div class="blog-content-box"><div class="article-header-box"><h1 class="title-article">水位数据怎样入库</h1><div class="article-info-box"><span>于 2024-03-02 发布</span></div></div>
    <article class="baidu_pl"><div id="article_content" class="article_content"><div id="content_views" class="markdown_views">${k('h2', '一、准备')}${ps(2)}<pre data-keep class="prettyprint"><code class="prism language-sql">create table level (t int); <span class="token comment">-- 注释</span></code></pre>${k('h2', '二、写入')}${ps(2)}<ul><li data-keep>批量提交快得多</li><li data-keep>索引最后再建</li></ul></div></div></article></div>
    <div class="recommend-box">${Array.from({ length: 5 }, () => `<div class="recommend-item-box"><a href="/a${seed++}"><div class="content-box"><div class="title" data-drop>${t()}</div></div></a><div class="desc" data-drop>${zh(2)}</div></div>`).join('')}</div>
    <div class="comment-box"><div class="comment-list-container"><ul class="comment-list"><li><p data-drop>${zh(1)}</p></li></ul></div></div></main><aside class="blog_container_aside"><div>${d('h3', '热门文章')}<ul>${links(5)}</ul></div></aside></div></div>`,
    '水位数据怎样入库-博客',
  ),
  page(
    'cnblogs',
    `<div id="home"><div id="header"><div id="navigator"><ul>${menu('首页 随笔 联系 管理')}</ul></div></div><div id="main"><div id="mainContent"><div class="forFlow"><div id="post_detail"><div id="topics"><div class="post"><h1 class="postTitle"><a href="/p/1.html">递归的三种写法</a></h1><div class="clear"></div><div class="postBody"><div id="cnblogs_post_body" class="blogpost-body">${ps(2)}<div class="cnblogs_code"><pre data-keep>def f(n): return n</pre></div>${ps(3)}</div><div class="clear"></div><div id="blog_post_info_block"><div id="BlogPostCategory">分类: <a data-drop href="/c">算法笔记</a></div><div id="post_next_prev"><a data-drop href="/1">« 上一篇： ${t()}</a><br><a data-drop href="/2">» 下一篇： ${t()}</a></div></div></div><div class="postDesc">posted @ 2024-03-02</div></div></div></div></div></div>
    <div id="sideBar"><div id="blog-calendar"></div>${d('h3', '随笔分类')}<ul>${links(9)}</ul></div></div></div>`,
    '递归的三种写法 - 某人',
  ),
  page(
    'mediawiki',
    `<div id="mw-page-base"></div><div id="content" class="mw-body" role="main"><h1 id="firstHeading">岸线</h1><div id="bodyContent"><div id="siteSub" class="noprint">${d('span', '维基，自由的百科全书')}</div><div id="mw-content-text"><div class="mw-parser-output"><table class="infobox"><tr><th data-keep>长度</th><td data-keep>十二公里</td></tr><tr><th data-keep>流域</th><td data-keep><a href="/w/x">东部平原</a></td></tr></table>${ps(2)}<div id="toc" class="toc"><ul><li><a href="#a">历史</a></li></ul></div>
    <h2><span class="mw-headline" data-keep id="a">历史</span></h2>${ps(3)}<h2><span class="mw-headline" data-keep>参见</span></h2><ul><li><a data-keep href="/w/1">湿地公园</a></li><li><a data-keep href="/w/2">生态护坡</a></li></ul><h2><span data-keep>参考文献</span></h2><ol class="references"><li id="cite_note-1"><span class="reference-text" data-keep>某某著，《河流志》，2001年。</span></li></ol>
    <div class="navbox" role="navigation"><table><tr><td><a data-drop href="/w/9">各地的河流列表</a></td></tr></table></div></div></div><div id="catlinks" class="catlinks"><a data-drop href="/c/1">分类：河流与岸线</a></div></div></div><div id="mw-navigation"><div id="mw-panel">${links(6)}</div></div><div id="footer" role="contentinfo">${d('p', '本页面最后修订于昨天。')}</div>`,
    '岸线 - 百科',
  ),
  page(
    'baike',
    `<div class="header"><ul>${menu('秒懂 特色 用户 城市')}</ul></div><div class="body-wrapper"><div class="content-wrapper"><div class="main-content"><h1>护坡</h1><div class="lemma-summary"><div class="para" data-keep>${zh(4)}</div></div><div class="basic-info"><dl><dt data-keep>中文名</dt><dd data-keep>护坡工程</dd><dt data-keep>用途</dt><dd data-keep>防止冲刷</dd></dl></div>
    <div class="lemma-catalog"><ol><li><a href="#1">种类</a></li><li><a href="#2">施工</a></li></ol></div>${[1, 2, 3].map((at) => `<div class="para-title"><h2 data-keep>第${at}节名称</h2><a href="/edit"></a></div><div class="para" data-keep>${zh(4)}</div><div class="para" data-keep>${zh(3)}</div>`).join('')}</div>
    <div class="side-content">${d('h3', '词条统计')}${d('p', '浏览次数很多次，编辑次数也很多次，最近更新是昨天，创建者是某人。')}</div></div></div>`,
    '护坡_百科',
  ),
  page(
    'github',
    `<div class="Layout"><main id="js-repo-pjax-container"><div class="repo-header"><a data-drop href="/o">owner of repo</a></div><div class="file-navigation"></div><table class="files">${Array.from({ length: 9 }, () => `<tr><td><a data-drop href="/f${seed++}">folder-${id()}-name</a></td><td><a data-drop href="/c${seed}">Initial commit of it</a></td></tr>`).join('')}</table><div id="readme"><article class="markdown-body entry-content"><h1 data-keep>flow-meter</h1>${ps(2, en)}<h2 data-keep>Install</h2><div class="highlight"><pre data-keep>npm install flow-meter</pre></div><h2 data-keep>Usage</h2>${ps(2, en)}</article></div></main><div class="Layout-sidebar"><h2 data-drop>About</h2><p data-drop>Measures the flow of small rivers</p></div></div>`,
    'owner/flow-meter: Measures',
  ),
  page(
    'docusaurus',
    `<div id="__docusaurus"><nav class="navbar">${links(4, 'en')}</nav><div class="main-wrapper docs-wrapper"><aside class="theme-doc-sidebar-container"><ul class="menu__list">${links(20, 'en')}</ul></aside><main class="docMainContainer"><div class="container"><div class="row"><div class="col docItemCol"><article><nav class="theme-doc-breadcrumbs">${links(2, 'en')}</nav><div class="theme-doc-markdown markdown"><header><h1>Sidebar options</h1></header>${ps(1, en)}<h2 data-keep id="menu">Menu</h2>${ps(2, en)}<div class="theme-admonition alert alert--info"><div class="admonitionHeading" data-keep>Good to know</div><div class="admonitionContent"><p data-keep>${en(1)}</p></div></div><h2 data-keep id="comments">Comments</h2>${ps(2, en)}<h2 data-keep id="login">Login</h2>${ps(1, en)}</div></article><nav class="pagination-nav">${links(2, 'en')}</nav></div><div class="col col--3"><div class="tableOfContents"><ul><li><a href="#menu">Menu</a></li></ul></div></div></div></div></main></div></div>`,
    'Sidebar options | Docs',
  ),
  page(
    'news with boxes',
    `<header>${links(5, 'en')}</header><main><div class="layout"><article class="story"><h1>${title('en')}</h1><p class="byline">By Ann Lee</p>${ps(2, en)}<div class="ad-slot">${d('p', 'Advertisement here')}</div>${ps(2, en)}<aside class="newsletter-promo">${d('p', 'Get the best stories in your inbox every morning.')}</aside>${ps(1, en)}<div class="story-related">${d('h4', 'Related stories')}<ul>${links(3, 'en')}</ul></div>${ps(2, en)}<aside class="pullquote">${k('p', '“We measured it three times, and each time it held,” she said.')}</aside>${ps(2, en)}<section class="author-bio"><p>Ann Lee writes about cities.</p></section></article>
    <div class="rail">${d('h2', 'Most read')}<ol>${links(8, 'en')}</ol></div></div></main><footer>${d('p', 'Terms of use and privacy and so on')}</footer>`,
  ),
  page(
    'gallery',
    `<div class="nav"><ul>${menu(MENU)}</ul></div><div class="photo-wrap"><h1>河边的春天</h1>${Array.from({ length: 8 }, (_, at) => `<div class="pic-item"><img data-keep src="/g${at}.jpg"><div class="desc" data-keep>第${at + 1}张：${zh(1)}</div></div>`).join('')}</div><div class="hot"><ul>${links(10)}</ul></div>`,
  ),
  page(
    'lines',
    `<div id="top">${'首页 论坛 博客 视频'
      .split(' ')
      .map((w) => `<a data-drop href="/${w}">${w}频道页</a>`)
      .join(
        ' ',
      )}</div><div id="wrap"><div class="l"><h2>${t()}</h2><div class="nr">${Array.from({ length: 7 }, () => `　　${k('span', zh(3))}<br><br>`).join('')}</div></div><div class="r"><ul>${links(10)}</ul></div></div><div id="btm">${d('span', '某某网 版权所有 未经许可不得转载')}</div>`,
  ),
  page(
    'commentary',
    `<div class="nav"><ul>${menu(MENU)}</ul></div><div class="comment-wrap"><h1>评论：河道治理要听居民的</h1><div class="comment-content" id="pinglun">${ps(6)}</div></div><div class="sidebar"><ul>${links(8)}</ul></div>`,
  ),
  page(
    'odd names',
    `<div class="k1"><ul class="k2">${menu(MENU)}</ul></div><div class="k3"><div class="k4"><div class="k5">${t()}</div><div class="k6">${ps(5)}</div><div class="k7"><div class="k8"><a data-drop href="/1">${t()}</a></div><div class="k8"><a data-drop href="/2">${t()}</a></div><div class="k8"><a data-drop href="/3">${t()}</a></div></div></div><div class="k9"><ul>${links(12)}</ul></div></div><div class="k0"><p data-drop>联系我们 广告服务 网站地图 工作机会</p></div>`,
  ),
  page(
    'questions',
    `<div class="header"><a data-drop href="/">帮助中心主页</a></div><div class="help"><h1>常见问题</h1>${Array.from({ length: 5 }, () => `<div class="faq-item"><h3 data-keep>${t()}？</h3><div class="answer"><p data-keep>${zh(2)}</p></div></div>`).join('')}</div><div class="side-menu"><ul>${links(8)}</ul></div>`,
  ),
  page(
    'job',
    `<div class="head"><ul>${menu('职位 公司 校园 海外')}</ul></div><div class="job-box"><div class="job-detail"><div class="detail-section"><h3 data-keep>职位描述</h3><div class="text"><p data-keep>负责水文数据的采集。</p></div></div><div class="detail-section"><h3 data-keep>任职要求</h3><ul><li data-keep>熟悉数据库</li><li data-keep>能适应野外工作</li></ul></div><div class="detail-section"><h3 data-keep>公司介绍</h3><div class="text">${ps(3)}</div></div><div class="detail-section"><h3 data-keep>工作地址</h3><div class="location-address" data-keep>河滨路一号三层</div></div></div><div class="similar-jobs"><h3 data-drop>相似职位</h3><ul>${links(8)}</ul></div></div>`,
  ),
  page(
    'stackoverflow',
    `<header class="s-topbar">${links(3, 'en')}</header><div class="container"><div id="left-sidebar">${links(6, 'en')}</div><div id="content"><div id="mainbar"><div class="question"><div class="postcell"><div class="s-prose js-post-body">${ps(2, en)}<pre data-keep><code>pump.start()</code></pre></div><div class="post-taglist"><a data-drop href="/t">pump-motors</a></div></div><div class="comments"><ul><li class="comment"><span class="comment-copy">${en(1)}</span></li></ul></div></div><div id="answers"><h2>2 Answers</h2>${[1, 2].map(() => `<div class="answer"><div class="answercell"><div class="s-prose js-post-body">${ps(2, en)}</div></div></div>`).join('')}</div></div><div id="sidebar"><div class="module"><h4 data-drop>Hot Network Questions</h4><ul>${links(9, 'en')}</ul></div></div></div></div>`,
    'Pump does not start',
  ),
  page(
    'substack',
    `<div class="main"><div class="topbar"><a data-drop href="/">Better Rivers home</a></div><div class="single-post"><article class="post"><div class="post-header"><h1 class="post-title">The slow flood</h1><h3 class="subtitle">What a village learned</h3></div><div class="available-content"><div class="body markup">${ps(3, en)}<div class="subscription-widget-wrap"><div class="preamble"><p data-drop>Thanks for reading! Subscribe for free to receive new posts.</p></div><form><input type="email"></form></div>${ps(3, en)}<p class="button-wrapper"><a class="button" href="/share"><span data-drop>Share this letter</span></a></p></div></div></article></div><div class="comments-page"><h4 data-drop>Discussion about this post</h4><div class="comment-content"><p data-drop>${en(2)}</p></div></div></div>`,
    'The slow flood - by Ann',
  ),
  page(
    'vuepress',
    `<div id="app"><div class="theme-container sidebar-open"><header class="navbar">${links(4)}</header><aside class="sidebar"><ul>${links(20)}</ul></aside><main class="page"><div class="theme-default-content content__default"><h1 id="a">配置</h1>${ps(1)}<h2 data-keep id="footer">页脚</h2>${ps(1)}<div class="custom-block tip"><p class="custom-block-title" data-keep>提示</p><p data-keep>改完以后要重启服务。</p></div><div class="language-js extra-class"><pre data-keep class="language-js"><code>module.exports = {}</code></pre></div><h2 data-keep id="related">相关配置</h2><ul><li><a data-keep href="/a.html">主题的选项</a></li><li><a data-keep href="/b.html">插件的选项</a></li></ul>${ps(2)}</div><footer class="page-edit"><a data-drop href="/e">在 GitHub 上编辑此页</a></footer><div class="page-nav"><p class="inner"><a data-drop href="/n">下一页的标题</a></p></div></main></div></div>`,
  ),
  page(
    'live blog',
    `<header>${links(5, 'en')}</header><main><h1>Flood: live</h1><div class="live">${Array.from({ length: 6 }, (_, at) => `<article class="live-post"><time>1${at}:00</time><h2 data-keep>${title('en')}</h2>${ps(2, en)}</article>`).join('')}</div><div class="most-viewed"><h2 data-drop>Most viewed</h2><ul>${links(8, 'en')}</ul></div></main>`,
  ),
  page(
    'index',
    `<div class="nav"><ul>${menu(MENU)}</ul></div><div class="list">${Array.from({ length: 10 }, () => `<div class="item"><h3><a href="/i${seed++}">${t()}</a></h3><p>${zh(2)}</p></div>`).join('')}</div>`,
  ),

  page(
    'jianshu',
    `<div id="__next"><header class="_1CSgtu"><a data-drop href="/">首页推荐页</a><a data-drop href="/app">下载应用</a></header><div class="_21bLU4 _3kbg6I"><div class="_3VRLsv"><div class="_gp-ck"><section class="ouvJEz"><h1 class="_1RuRku">三次搬家</h1><div class="rEsl9f"><span>2024.03.02</span> <span>阅读 1,024</span></div><article class="_2rhmJa">${ps(8)}</article><div class="_1kCBjS"><span>12人点赞</span></div></section><section class="ouvJEz"><h3 data-drop>全部评论 2</h3><div class="_2IUqvs" id="comment-1"><span data-drop>${zh(2)}</span></div></section></div><aside class="_2OwGUo"><section class="_3Z3nHf"><h3 data-drop>推荐阅读</h3><ul>${Array.from({ length: 5 }, () => `<li><div><a data-drop href="/p/${seed++}">${t()}</a></div><div>阅读 9</div></li>`).join('')}</ul></section></aside></div></div></div>`,
    '三次搬家 - 某书',
  ),
  page(
    'tender',
    `<div class="nav"><ul>${menu('首页 招标 中标 变更')}</ul></div><div class="detail"><h2 class="tit">水泵采购公告</h2><div class="sub">2024-03-02</div><div class="con"><table border="1">${[
      '项目名称 市水务局水泵采购',
      '项目编号 SW-2024-019',
      '采购方式 公开招标',
      '预算金额 壹佰贰拾万元整',
      '联系人 王工',
    ]
      .map(
        (row) =>
          `<tr>${row
            .split(' ')
            .map((cell) => `<td data-keep>${cell}</td>`)
            .join('')}</tr>`,
      )
      .join(
        '',
      )}</table>${ps(3)}<table><tr><td data-keep>一标段</td><td data-keep>十二台</td></tr><tr><td data-keep>二标段</td><td data-keep>八台</td></tr></table>${ps(1)}</div></div><div class="news-list"><ul>${links(10)}</ul></div><div class="copyright"><p data-drop>某某交易中心 版权所有</p></div>`,
    '水泵采购公告',
  ),
  page(
    'questions of readers',
    `<div id="hd"><a data-drop href="/">知道首页面</a></div><div class="qb-section"><article id="qb-content"><div class="wgt-ask"><h1>水泵为什么有异响</h1><div class="ask-con" data-keep>${zh(2)}</div></div><div id="wgt-answers"><div class="answer best-answer"><div class="best-text" data-keep>${zh(12)}</div></div><div class="answer"><div class="answer-text" data-keep>${zh(4)}</div></div></div><div class="wgt-related"><h2 data-drop>相关问题</h2><ul>${links(8)}</ul></div></article><aside class="grid-r"><div data-drop>${zh(1)}<a href="/x">更多知识话题</a></div></aside></div>`,
    '水泵为什么有异响_知道',
  ),
  page(
    'download',
    `<div class="top"><ul>${menu('软件 游戏 驱动 资讯')}</ul></div><div class="soft"><div class="soft-info"><h1>流量计助手 3.2</h1><ul class="info"><li data-keep>大小：12 MB</li><li data-keep>语言：简体中文</li><li data-keep>更新：昨天</li></ul></div><div class="soft-intro"><h2 data-keep>软件介绍</h2>${ps(4)}<h2 data-keep>更新日志</h2><p data-keep>修复了断线重连。</p></div><div class="soft-like"><h3 data-drop>相关软件</h3><ul>${links(8)}</ul></div></div>`,
  ),
  page(
    'modern news',
    `<div class="gh__bar">${links(5, 'en')}</div><div id="main-content" class="pg"><div class="pg__head"><h1>Harbour line opens</h1><div class="byline__names">By Ann Lee and Bo Chen</div></div><div class="pg__body">${Array.from({ length: 8 }, (_, at) => `<div class="txt" data-component="text-block"><p data-keep>${en()}</p></div>${at % 3 === 1 ? `<div class="ad-feedback" data-drop>Advertisement feedback here</div>` : ''}`).join('')}<div data-component="image-block"><figure><img data-keep src="/h.jpg"><figcaption data-keep>The first tram at dawn</figcaption></figure></div><div class="txt"><p data-keep>${en()}</p></div></div>
    <div class="onward">${Array.from({ length: 5 }, () => `<div class="promo"><h3><a data-drop href="/s${seed++}">${title('en')}</a></h3><p data-drop>${en(1)}</p></div>`).join('')}</div></div><div class="ft"><p data-drop>Sign up to our emails. All rights reserved.</p></div>`,
    'Harbour line opens',
  ),
  page(
    'readthedocs',
    `<body class="wy-body-for-nav"><div class="wy-grid-for-nav"><nav class="wy-nav-side"><div class="wy-menu">${links(15, 'en')}</div></nav><section class="wy-nav-content-wrap"><div class="wy-nav-content"><div class="rst-content"><div role="navigation"><ul class="wy-breadcrumbs"><li><a data-drop href="/">Docs home page</a></li></ul></div><div role="main" class="document"><div itemprop="articleBody"><section id="search"><h1>Search</h1><p data-keep>${en(1)}</p><section id="share"><h2 data-keep>Share</h2><p data-keep>Short text on it.</p></section><section id="login"><h2 data-keep>Login</h2><p data-keep>${en(3)}</p></section><section id="see-also"><h2 data-keep>See also</h2><ul><li><a data-keep href="x.html">Filters of results</a></li></ul></section></section></div></div><footer><div class="rst-footer-buttons"><a data-drop href="n">Next page here</a></div><p data-drop>Copyright 2024 somebody</p></footer></div></div></section></div></body>`,
    'Search — Docs',
  ),
  page(
    'confluence',
    `<div id="page"><div id="header"><ul>${links(4, 'en')}</ul></div><div id="main"><div id="main-header"><h1 id="title-text"><a href="/p">Runbook for pumps</a></h1></div><div id="content" class="page view"><div class="page-metadata"><ul><li>Created by Ann</li></ul></div><div id="main-content" class="wiki-content"><h2 data-keep>Alarm</h2>${ps(2, en)}<div class="confluence-information-macro"><p data-keep>Call the night shift first.</p></div><div class="table-wrap"><table class="confluenceTable"><tr><th data-keep>Code</th><th data-keep>Meaning</th></tr><tr><td data-keep>E17</td><td data-keep>Dry run</td></tr></table></div><h2 data-keep>Contacts</h2><ul><li><a data-keep href="/people/a">Ann from pumps</a></li></ul></div><div id="comments-section"><h2 data-drop>2 Comments</h2><ol class="comment-threads"><li class="comment-thread"><p data-drop>${en()}</p></li></ol></div></div></div></div>`,
    'Runbook for pumps - Wiki',
  ),
  page(
    'poem',
    `<div class="nav"><ul>${menu(MENU)}</ul></div><div class="gushi"><h1>夜泊</h1><p>某代 · 某人</p><div class="contson">${k('span', '水面无灯月自明')}<br>${k('span', '船行不觉过三更')}<br>${k('span', '岸边犬吠人家远')}<br>${k('span', '一夜听风到晓晴')}</div></div><div class="yiwen"><h2 data-keep>译文</h2><p data-keep>${zh(4)}</p></div><div class="yiwen"><h2 data-keep>注释</h2><p data-keep>${zh(3)}</p></div><div class="sons-more"><h2 data-drop>猜您喜欢</h2><ul>${links(6)}</ul></div>`,
    '夜泊原文、翻译',
  ),
  page(
    'layout of rows',
    `<div class="container"><div class="row"><div class="col-md-12"><ul class="nav nav-tabs">${menu('产品 方案 服务')}</ul></div></div><div class="row"><div class="col-md-8"><div class="panel panel-default"><div class="panel-heading"><h3>停水公告</h3></div><div class="panel-body">${ps(6)}</div></div></div><div class="col-md-4"><div class="panel panel-default"><div class="panel-heading"><h3 data-drop>最新公告</h3></div><div class="panel-body"><ul>${links(8)}</ul></div></div><div class="panel panel-default"><div class="panel-heading"><h3 data-drop>联系我们</h3></div><div class="panel-body"><p data-drop>热线电话每天八点到二十点开通，欢迎来电。</p></div></div></div></div></div>`,
  ),
  page(
    'serial novel',
    `<div class="head"><ul>${menu('玄幻 都市 历史')}</ul></div><div class="bookname"><h1>第十二章 渡口</h1><div class="bottem1"><a data-drop href="11.html">上一章</a> <a data-drop href="/">章节目录</a> <a data-drop href="13.html">下一章</a></div></div><div id="content">${Array.from({ length: 12 }, () => `&nbsp;&nbsp;&nbsp;&nbsp;${k('span', zh(3))}<br /><br />`).join('')}</div><div class="bottem2"><a data-drop href="11.html">上一章</a> <a data-drop href="13.html">下一章</a></div><div class="footer"><p data-drop>本站所有小说为转载作品，所有章节均由网友上传。</p></div>`,
    '第十二章 渡口_某小说',
  ),
];
