// What programs put on the clipboard when words are copied from them. Add each kind that was read wrongly.
const html = (markup, text = markup.replace(/<[^>]+>/g, '')) => ({ 'text/html': markup, 'text/plain': text });
/**
 * Makes a clipboard with no `text/html` entry at all, so a reader has only the plain words to go
 * by. Spaces, tabs and line breaks stay as they are typed, which the indented sample and the one
 * with cells depend on. The words are JavaScript strings, so a backslash has to be doubled:
 * `'C:\\temp\\*.log\n\\\\srv\\share'` puts `C:\temp\*.log` on the first line and `\\srv\share` on
 * the second. Typed with single backslashes, `\t` would turn into a tab and the sample would test
 * something else.
 */
const text = (words) => ({ 'text/plain': words });
const STAND_IN = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

export const clipboards = {
  article: html(
    '<meta charset="utf-8"><h1 style="font-size:2em">标题</h1><p>段一 <strong>粗</strong><em>斜</em>。</p><p><img src="https://a.cn/a.jpg" alt="图"></p><ul><li>甲<ul><li>甲一</li></ul></li><li>乙</li></ul><ol start="3"><li>三</li><li>四</li></ol><blockquote><p>引</p></blockquote><hr><p>末</p>',
  ),
  'article in sections, picture not loaded yet': html(
    `<section style="margin:0"><section><span style="font-size:15px">第一段</span></section><section><strong><span>小标题</span></strong></section><p><span>第二段</span><br></p><section><img data-src="https://a.cn/w.png" src="${STAND_IN}"></section></section>`,
  ),
  'bold only by a style': html('<p>前<span style="font-weight:700">粗</span>后</p>'),
  'all in a b that is not bold': html(
    '<b style="font-weight:normal" id="docs-internal-guid-1"><p><span>第一段</span></p><p><span>第二段</span></p></b>',
  ),
  'answer with code and a formula': html(
    '<div><p>可以这样做：</p><ol><li><p><strong>安装</strong></p><pre><div class="x"><div>bash</div><div><button>Copy code</button></div><code class="hljs language-bash"><span>npm</span> i\n</code></div></pre></li><li><p>运行 <code>a*b</code></p></li></ol><p>公式 <span class="katex"><span class="katex-mathml"><math><semantics><mrow><mi>x</mi></mrow><annotation encoding="application/x-tex">x^2</annotation></semantics></math></span><span class="katex-html" aria-hidden="true">x2</span></span> 完。</p></div>',
  ),
  'lines that a style sheet makes': html(
    '<p>前文</p><span style="display: block;">一行</span><span style="display: block;">二行</span><div style="display: flex;"><span>作者</span><span>张三</span></div><x-line style="display: block;">三</x-line><x-line style="display: block;">四</x-line><p>好 <span style="display: inline-flex;"><i>★</i><span>荐</span></span> 文</p>',
  ),
  'code and words whose lines only a style keeps apart': html(
    '<p>先看：</p><div style="white-space: pre; font-family: Menlo, monospace;"><span>if</span> a:\n    b()\nc()</div><p style="white-space: pre-wrap;">一行\n<b>二行\n三行</b></p>',
  ),
  'code beside a button that is a picture': html(
    '<p>先看：</p><pre><code class="language-sql">select 1\nfrom a</code><div><span><img src="https://a.cn/more.png" alt=""></span></div></pre>',
  ),
  'breaks that end a bold part or a link': html(
    '<p><b>地点：<br></b>河边<a href="https://a.cn/1"><i>地图<br></i></a>时间</p>',
  ),
  'pictures whose size the page leaves open, and a counter': html(
    '<p><img src="https://a.cn/1.jpg" width="0" height="0"> <img src="https://a.cn/2.svg" width="1" height="1"> <a href="https://a.cn/3"><noscript><img src="//a.cn/3.jpg" alt="塔"></noscript><span data-src="//a.cn/3.jpg">&nbsp;</span></a> <img src="https://a.cn/open?id=1" width="1" height="1"></p>',
  ),
  'terms of a manual': html(
    '<dl><dt><code>run(a)</code></dt><dt><code>run(a, b)</code></dt><dd><p>跑。</p></dd><div><dt><a href="https://a.cn/s">stop</a></dt><dd>停。</dd><dd>不再跑。</dd></div></dl><center>甲</center><center>乙</center>',
  ),
  'table with indented code and a heading in a cell': html(
    '<table><tr><td>命令</td><td>说明</td></tr><tr><td><pre>if a:\n    b()</pre></td><td><h4>条件</h4><p>先看。</p></td></tr><tr><td>c</td><td>调用</td></tr></table>',
  ),
  'headings of several boxes': html(
    '<h2><div>标题</div></h2><h2><span style="display: block;">第一章</span><span style="display: block;">开始</span></h2><h3><a href="https://a.cn/b"><div>三</div><div>四</div></a></h3><p>文</p>',
  ),
  'mail laid out by tables': html(
    '<table width="600"><tr><td><table><tr><td><h2>报销通知</h2><p>各位同事：</p><p>请在<b>周五</b>前提交。</p></td></tr><tr><td><table border="1"><tr><td>项目</td><td>金额</td></tr><tr><td>餐饮</td><td>800</td></tr></table></td></tr></table></td></tr></table>',
  ),
  'article beside its menu in a table': html(
    `<table><tr><td>首页</td><td>新闻</td></tr><tr><td>目录</td><td><h1>标题</h1><p>${'市民在河边散步时发现水质好转。'.repeat(40)}</p></td></tr><tr><td>页脚</td><td>地址</td></tr></table>`,
  ),
  'table with merged cells': html(
    '<table><tr><td colspan="2"><b>合计</b></td></tr><tr><td>甲</td><td>1</td></tr></table>',
  ),
  'table with heads': html(
    '<table><tr><th>姓名</th><th>电话</th></tr><tr><td>李*雷</td><td>138_0000</td></tr></table>',
  ),
  'spreadsheet, cells with merged ones': html(
    `<html xmlns:x="urn:schemas-microsoft-com:office:excel"><head><meta name=ProgId content=Excel.Sheet><style>td{mso-style-parent:style0;font-weight:400}</style></head><body><table border=0 cellpadding=0 cellspacing=0 width=216 style='border-collapse:collapse'><col width=72 span=3><tr height=19><td height=19 class=xl65 rowspan=2 style='font-weight:700'>姓名</td><td colspan=2 class=xl65>金额</td></tr><tr height=19><td class=xl66 align=right>1,200.50</td><td class=xl66 align=right>35%</td></tr></table></body></html>`,
    '姓名\t金额\t\n\t1,200.50\t35%\n',
  ),
  'spreadsheet, one column': html(
    '<table border=0 style="border-collapse:collapse"><col width=72><tr><td style="height:14pt">李雷</td></tr><tr><td>韩梅梅</td></tr><tr><td>2*3</td></tr></table>',
    '李雷\n韩梅梅\n2*3\n',
  ),
  'spreadsheet, one row': html(
    '<table><tr><td>甲</td><td>1</td><td>2026/1/2</td></tr></table>',
    '甲\t1\t2026/1/2\n',
  ),
  'spreadsheet, empty cells merged at the left': html(
    '<table><tr><td rowspan=2></td><td>甲</td><td>1</td></tr><tr><td>乙</td><td>2</td></tr></table>',
    '\t甲\t1\n\t乙\t2\n',
  ),
  'spreadsheet online': html(
    '<google-sheets-html-origin><style></style><table xmlns="http://www.w3.org/1999/xhtml" cellspacing="0" cellpadding="0" dir="ltr" border="1" style="table-layout:fixed" data-sheets-root="1"><colgroup><col width="100"/><col width="100"/></colgroup><tbody><tr style="height:21px;"><td style="font-weight:bold;">品名</td><td style="font-weight:bold;">价</td></tr><tr><td>茶<br/>两盒</td><td style="text-align:right;">12.5</td></tr></tbody></table>',
    '品名\t价\n"茶\n两盒"\t12.5',
  ),
  'table of a word processor': html(
    `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><meta name=Generator content="Microsoft Word 15"></head><body><p class=MsoNormal>名单：</p><table class=MsoTableGrid border=1><tr><td width=200><p class=MsoNormal><b>姓名</b></p></td><td><p class=MsoNormal><b>说明</b></p></td></tr><tr><td><p class=MsoNormal>李雷</p></td><td><p class=MsoNormal>第一段</p><p class=MsoNormal>第二段</p></td></tr></table><p class=MsoNormal>完。</p></body></html>`,
  ),
  'form of one column': html(
    '<table border=1><tr><td><p>申请理由：</p><p>家里有事。</p></td></tr><tr><td><p>意见：</p><p>同意。</p></td></tr></table>',
  ),
  'goods with a picture each': html(
    '<table><tr><th>图</th><th>品名</th><th>价</th></tr><tr><td><img src="https://a.cn/1.jpg"></td><td><a href="https://a.cn/1">茶</a></td><td>¥12</td></tr><tr><td><img src="https://a.cn/2.jpg"></td><td>碗</td><td>¥8</td></tr></table>',
  ),
  'timetable with merged days': html(
    '<table border=1><tr><td rowspan=2>周一</td><td>语文</td></tr><tr><td>数学</td></tr><tr><td rowspan=2>周二</td><td>英语</td></tr><tr><td>体育</td></tr></table>',
  ),
  'messages of a chat': html(
    '<div><div style="color: rgb(0,0,0)">李雷 10:01</div><div>明天几点？</div></div><div><div>韩梅梅 10:02</div><div>九点，<span style="font-weight: 600;">别迟到</span></div></div>',
    '李雷 10:01\n明天几点？\n韩梅梅 10:02\n九点，别迟到',
  ),
  'sentence as browsers copy it': html(
    '<meta charset="utf-8"><span style="color: rgb(51, 51, 51); font-family: &quot;PingFang SC&quot;, Arial; font-size: 16px; font-style: normal; font-weight: 400; letter-spacing: normal; text-align: justify; text-transform: none; white-space: normal; background-color: rgb(255, 255, 255); text-decoration-thickness: initial; text-decoration-style: initial; display: inline !important; float: none;">春天来了，河边的柳树绿了。</span>',
  ),
  'paragraphs as browsers copy them': html(
    '<meta charset="utf-8"><h2 style="font-weight: 700; text-transform: none; float: none;">节气</h2><p style="margin: 0px 0px 20px; font-weight: 400; text-decoration: none solid rgb(0,0,0); display: block; float: none;">春分<strong style="font-weight: 700;">昼夜</strong>平分，<a href="https://a.cn" style="text-decoration: underline; color: rgb(0,0,238);">详见</a>。</p><ul style="list-style: none; display: block;"><li style="float: none;">清明</li><li>谷雨</li></ul>',
  ),
  'one cell': html('<table><tr><td>0.1900</td></tr></table>'),
  'cells with lists, code and links': html(
    '<p>表：</p><table><tr><td><p>甲</p><p>乙</p></td><td><ul><li>一</li><li>二</li></ul></td></tr><tr><td><code>a|b</code></td><td><a href="https://a.cn">链</a></td></tr></table>',
  ),
  encyclopedia: html(
    '<p>北京<sup class="reference"><a href="#cite_note-1">[1]</a></sup>是<a href="https://example.org/wiki/%E4%B8%AD%E5%9B%BD" title="中国">中国</a>的首都。</p>',
  ),
  'readme of a code host': html(
    '<div class="markdown-heading"><h2>Install</h2><a class="anchor" href="#install"><svg width="16" height="16"><path d="m0 0"></path></svg></a></div><div class="highlight"><pre>git clone x\ncd x</pre></div><ul class="contains-task-list"><li class="task-list-item"><input type="checkbox" checked disabled> done</li><li class="task-list-item"><input type="checkbox" disabled> todo</li></ul>',
  ),
  'tasks and a fold': html(
    '<ul><li><input type="checkbox">买菜</li></ul><details open><summary>折叠</summary><p>里面</p></details>',
  ),
  'online document, lists line by line': html(
    '<div data-page-id="x"><div class="ace-line"><span>第一行</span></div><div class="ace-line"><ul class="list-bullet1"><li><span>点</span></li></ul></div><div class="ace-line"><ul class="list-bullet1"><li><span>点二</span></li></ul></div></div>',
  ),
  'word processor list': html(
    '<p class=MsoListParagraph><span>·<span>&nbsp; </span></span>甲</p><p class=MsoListParagraph><span>·<span>&nbsp; </span></span>乙</p>',
  ),
  'code editor': {
    ...html(
      '<meta charset="utf-8"><div style="font-family: monospace;white-space: pre;"><div><span>const a = `x\u0024{b}`;</span></div><div><span>  return a*b*c;</span></div></div>',
      'const a = `x\u0024{b}`;\n  return a*b*c;',
    ),
    'vscode-editor-data': '{"mode":"typescript"}',
  },
  link: html('<a href="https://a.cn/p?id=1&amp;x=2">标题：甲_乙</a>'),
  'odd signs': html(
    '<span>共 2*3*4 个，5 &lt; 6，见 [注1]，价 $3 和 $4</span>',
    '共 2*3*4 个，5 < 6，见 [注1]，价 $3 和 $4',
  ),
  films: html(
    '<p>看</p><iframe src="//player.example.org/player.html?id=1"></iframe><video src="https://a.cn/v.mp4"></video>',
  ),
  faces: html(
    '<p>好<img class="emoji" alt="😀" src="https://a.cn/e.png">的<img alt="[doge]" src="https://a.cn/emote/1.png"></p>',
  ),
  'terms and a caption': html(
    '<dl><dt>术语</dt><dd>解释</dd></dl><figure><img src="https://a.cn/f.png"><figcaption>图一</figcaption></figure>',
  ),
  'broken lines': html('<p>一<br>二<br><br>三</p>', '一\n二\n\n三'),
  'lines of a mail': html(
    '<div>地址：<br>北京市</div><div><br></div><div>电话：010</div>',
    '地址：\n北京市\n\n电话：010',
  ),
  'list with roman numbers': html('<ol type="i"><li>甲</li><li>乙</li></ol>'),

  'outlook mail': html(
    `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><meta name=Generator content="Microsoft Word 15"><style>p{margin:0}</style></head><body><div class=WordSection1><p class=MsoNormal><span lang=EN-US>Hi</span><span> 各位，<o:p></o:p></span></p><p class=MsoNormal><o:p>&nbsp;</o:p></p><p class=MsoNormal><b><span style='font-size:12.0pt'>时间</span></b><span>：周五</span></p><table class=MsoNormalTable border=1><tr><td><p class=MsoNormal>项目<o:p></o:p></p></td><td><p class=MsoNormal>金额</p></td></tr><tr><td><p class=MsoNormal>餐饮</p></td><td><p class=MsoNormal>800</p></td></tr></table><div style='border:none;border-top:solid #E1E1E1 1.0pt'><p class=MsoNormal><b>From:</b> a &lt;a@b.cn&gt;<br><b>Sent:</b> 1</p></div></div></body></html>`,
  ),
  'newsletter with a hidden first line': html(
    '<div style="display:none;max-height:0">预览文字</div><table role="presentation" width="100%"><tr><td align="center"><table role="presentation" width="600"><tr><td><a href="https://a.cn"><img src="https://a.cn/logo.png" width="120"></a></td></tr><tr><td><p>亲爱的用户：</p><p>账单已出。</p></td></tr><tr><td><table role="presentation"><tr><td style="background:#06c"><a href="https://a.cn/b">查看账单</a></td></tr></table></td></tr></table></td></tr></table>',
  ),
  'two columns by a table': html(
    '<table width="100%" role="presentation"><tr><td><ul><li>甲</li><li>乙</li></ul></td><td><p>段一</p><p>段二</p></td></tr></table>',
  ),
  'word list with numbers and levels': html(
    `<p class=MsoListParagraph style='mso-list:l0 level1 lfo1'><span style='mso-list:Ignore'>1.<span>&nbsp;&nbsp; </span></span>付款</p><p class=MsoListParagraph style='mso-list:l0 level2 lfo1'><span style='mso-list:Ignore'>(a)<span>&nbsp; </span></span>首付</p><p class=MsoListParagraph style='mso-list:l0 level1 lfo1'><span style='mso-list:Ignore'>2.<span>&nbsp; </span></span>验收</p>`,
  ),
  'wps list': html(
    `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><meta name=Generator content="WPS Office"></head><body><p class=MsoNormal style='mso-list:l0 level1 lfo1;text-indent:0'><![if !supportLists]><span style='mso-list:Ignore'>1、<span>&nbsp;</span></span><![endif]><span>甲</span></p><p class=MsoNormal style='mso-list:l0 level1 lfo1'><![if !supportLists]><span style='mso-list:Ignore'>2、<span>&nbsp;</span></span><![endif]><span>乙</span></p></body></html>`,
  ),
  'footnotes of a word processor': html(
    `<p class=MsoNormal>正文<a style='mso-footnote-id:ftn1' href="#_ftn1" name="_ftnref1" title=""><span class=MsoFootnoteReference><span style='mso-special-character:footnote'><span class=MsoFootnoteReference>[1]</span></span></span></a>继续。</p><div style='mso-element:footnote-list'><br clear=all><hr align=left size=1 width="33%"><div style='mso-element:footnote' id=ftn1><p class=MsoFootnoteText><a style='mso-footnote-id:ftn1' href="#_ftnref1" name="_ftn1" title=""><span class=MsoFootnoteReference>[1]</span></a> 见第三章。</p></div></div>`,
  ),
  'contents of a word processor': html(
    `<p class=MsoToc1><span><a href="#_Toc1">一、总则<span style='mso-tab-count:1 dotted'>. </span>1</a></span></p><p class=MsoToc1><a href="#_Toc2">二、细则 3</a></p><h1><a name="_Toc1">一、总则</a></h1><p>内容</p>`,
  ),
  'google-like document': html(
    `<meta charset='utf-8'><b style="font-weight:normal;" id="docs-internal-guid-2"><h1 dir="ltr"><span style="font-size:20pt;font-weight:400">标题</span></h1><p dir="ltr"><span style="font-weight:700">粗</span><span style="font-weight:400;font-style:italic">斜</span><span style="font-weight:400;text-decoration:line-through">删</span><span style="font-weight:400;text-decoration:underline">线</span></p><ul><li dir="ltr" aria-level="1"><p dir="ltr" role="presentation"><span>一</span></p></li><ul><li dir="ltr" aria-level="2"><p dir="ltr"><span>深</span></p></li></ul><li dir="ltr" aria-level="1"><p><span>二</span></p></li></ul><br><div dir="ltr"><table><colgroup><col width="100"/></colgroup><tbody><tr><td><p><span>甲</span></p></td><td><p><span>乙</span></p></td></tr></tbody></table></div></b>`,
  ),
  'feishu-like document': html(
    `<div data-page-id="x" data-lark-html-role="root"><h1 class="heading-1">标题</h1><div class="ace-line"><ul class="list-bullet1"><li class="ace-line" data-list="bullet"><div>点</div></li></ul></div><div class="ace-line"><ul class="list-bullet2"><li class="ace-line"><div>深</div></li></ul></div><div class="ace-line"><ul class="list-bullet1"><li><div>点二</div></li></ul></div><ol start="1" class="list-number1"><li><div>一</div></li></ol><ol start="2" class="list-number1"><li><div>二</div></li></ol><ul class="list-check1"><li class="ace-line"><input type="checkbox">待办</li></ul></div>`,
  ),
  'flat list of an editor, by indents': html(
    '<ol><li data-list="bullet">甲</li><li data-list="bullet" class="ql-indent-1">甲一</li><li data-list="bullet">乙</li></ol>',
  ),
  'formula, mathjax 2': html(
    '<p>设 <span class="MathJax_Preview"></span><span class="MathJax" id="M1" data-mathml="x"><nobr aria-hidden="true"><span class="math"><span>x</span><span>2</span></span></nobr><span class="MJX_Assistive_MathML" role="presentation"><math xmlns="http://www.w3.org/1998/Math/MathML"><msup><mi>x</mi><mn>2</mn></msup></math></span></span><script type="math/tex">x^2</script> 完</p><p>无源 <span class="MathJax"><nobr aria-hidden="true"><span class="math">y2</span></nobr><span class="MJX_Assistive_MathML" role="presentation"><math><msup><mi>y</mi><mn>2</mn></msup></math></span></span> 完</p>',
  ),
  'formula, mathjax 3': html(
    '<p>设 <mjx-container class="MathJax" jax="CHTML"><mjx-math aria-hidden="true"><mjx-msup><mjx-mi><mjx-c class="mjx-c1D465 TEX-I"></mjx-c></mjx-mi></mjx-msup></mjx-math><mjx-assistive-mml unselectable="on" display="inline"><math xmlns="http://www.w3.org/1998/Math/MathML"><msup><mi>x</mi><mn>2</mn></msup></math></mjx-assistive-mml></mjx-container> 完</p><mjx-container jax="SVG" display="true"><svg style="vertical-align: -0.025ex" viewBox="0 -833 5000 900" width="90" height="90"><g><path d="M0 0"></path></g></svg><mjx-assistive-mml display="block"><math display="block"><mi>y</mi><mo>=</mo><mn>1</mn></math></mjx-assistive-mml></mjx-container><p>末</p>',
  ),
  'formula, katex display': html(
    '<p>甲</p><span class="katex-display"><span class="katex"><span class="katex-mathml"><math display="block"><semantics><mrow><mi>x</mi></mrow><annotation encoding="application/x-tex">\\int_0^1 x\\,dx</annotation></semantics></math></span><span class="katex-html" aria-hidden="true"><span class="base">∫x dx</span></span></span></span><p>乙</p>',
  ),
  'formula, math alone': html(
    '<p>甲 <math><mfrac><mn>1</mn><mn>2</mn></mfrac></math> 乙</p><math display="block"><mi>E</mi><mo>=</mo><mi>m</mi><msup><mi>c</mi><mn>2</mn></msup></math>',
  ),
  'formulas typed for a script': html(
    '<p>设 \\(x^2\\) 与 $y_1$，则</p><p>$$\\sum_i x_i$$</p>',
    '设 \\(x^2\\) 与 $y_1$，则\n\n$$\\sum_i x_i$$',
  ),
  'wiki with hidden parts': html(
    '<p>甲<span style="display:none">藏</span><span class="mw-editsection">[<a href="https://a.org/e">编辑</a>]</span>乙<sup id="cite_ref-1" class="reference"><a href="#cite_note-1"><span class="cite-bracket">[</span>1<span class="cite-bracket">]</span></a></sup>。</p><ol class="references"><li id="cite_note-1"><span class="mw-cite-backlink"><b><a href="#cite_ref-1">^</a></b></span> <span class="reference-text">书一</span></li></ol>',
  ),
  'wiki, formula with a fallback picture': html(
    '<p>式 <span class="mwe-math-element"><span class="mwe-math-mathml-inline mwe-math-mathml-a11y" style="display: none;"><math xmlns="http://www.w3.org/1998/Math/MathML" alttext="{\\displaystyle E=mc^{2}}"><semantics><mrow><mi>E</mi></mrow><annotation encoding="application/x-tex">{\\displaystyle E=mc^{2}}</annotation></semantics></math></span><img src="https://a.org/m.svg" class="mwe-math-fallback-image-inline" aria-hidden="true" alt="{\\displaystyle E=mc^{2}}"></span> 完</p>',
  ),
  'picture in several sizes': html(
    `<p>甲</p><picture><source srcset="https://a.cn/a.webp 1x, https://a.cn/b.webp 2x" type="image/webp"><img src="https://a.cn/a.jpg" alt="图"></picture><picture><source data-srcset="https://a.cn/c.webp 1x, https://a.cn/d.webp 2x"><img class="lazy" src="${STAND_IN}" alt="二"></picture><img srcset="https://a.cn/e.png 1x, https://a.cn/f.png 2x">`,
  ),
  'picture with a stand-in file': html(
    '<p>甲<img src="https://a.cn/loading.gif" data-original="https://a.cn/real.jpg"></p>',
  ),
  'picture for readers without scripts': html(
    `<p>甲<img class="lazyload" src="${STAND_IN}"><noscript><img src="https://a.cn/n.jpg"></noscript></p>`,
  ),
  'closed fold': html('<details><summary>答案</summary><p>四十二</p></details><p>末</p>'),
  'folded question': html(
    '<h3><button aria-expanded="false" aria-controls="a1">怎么退款？<i aria-hidden="true">+</i></button></h3><div id="a1" hidden><p>在订单里申请。</p></div><h3><button aria-controls="a2">多久到账？</button></h3><div id="a2" hidden><p>三天。</p></div>',
  ),
  tabs: html(
    '<div role="tablist"><button role="tab" aria-selected="true" aria-controls="t1" id="b1">Linux</button><button role="tab" aria-controls="t2" id="b2">macOS</button></div><div role="tabpanel" id="t1" aria-labelledby="b1"><pre><code class="language-sh">apt install x</code></pre></div><div role="tabpanel" id="t2" aria-labelledby="b2" hidden><pre><code class="language-sh">brew install x</code></pre></div>',
  ),
  'code, numbers in a column': html(
    '<div class="highlight"><table class="highlighttable"><tr><td class="linenos"><div class="linenodiv"><pre>1\n2</pre></div></td><td class="code"><div class="highlight"><pre><span></span><span class="k">def</span> a():\n    <span class="k">return</span> 1\n</pre></div></td></tr></table></div>',
  ),
  'code, a row for each line': html(
    '<table class="highlight js-file-line-container"><tbody><tr><td class="blob-num" data-line-number="1"></td><td class="blob-code blob-code-inner"><span>const</span> a = 1;</td></tr><tr><td class="blob-num" data-line-number="2"></td><td class="blob-code blob-code-inner">  b();</td></tr></tbody></table>',
  ),
  'code, gutter without pre': html(
    '<div class="syntaxhighlighter java"><table><tbody><tr><td class="gutter"><div class="line number1">1</div><div class="line number2">2</div></td><td class="code"><div class="container"><div class="line number1"><code class="java keyword">int</code> <code class="java plain">a;</code></div><div class="line number2"><code class="java spaces">&nbsp;&nbsp;</code><code class="java plain">b();</code></div></div></td></tr></tbody></table></div>',
  ),
  'code, a list with numbers': html(
    '<pre class="prettyprint linenums"><ol class="linenums"><li class="L0"><span>int</span> a;</li><li class="L1">  b();</li></ol></pre>',
  ),
  'code, an element for each line': html(
    '<pre><code>let a;</code>\n<code>  b();</code>\n</pre><pre><span class="line">x</span><br><span class="line">  y</span></pre>',
  ),
  'code in cells': html(
    '<table><tr><th>命令</th><th>说明</th></tr><tr><td><pre>ls -l</pre></td><td>列出</td></tr><tr><td><pre>cd a\ncd b</pre></td><td>进入</td></tr></table>',
  ),
  'table with headings in cells': html(
    '<table><tr><td><h4>姓名</h4></td><td><h4>电话</h4></td></tr><tr><td>李雷</td><td>138</td></tr></table>',
  ),
  'remark in a table': html(
    '<table><tr><td rowspan="2"><img src="https://a.cn/i.png"></td><th>注意</th></tr><tr><td>小心地滑</td></tr></table>',
  ),
  'table with a caption': html(
    '<table><caption>表 1 人员</caption><tr><th>姓名</th><th>电话</th></tr><tr><td>李雷</td><td>138</td></tr></table>',
  ),
  'choices and a form': html(
    '<p><input type="checkbox" checked> 同意 <input type="checkbox"> 不同意</p><p><input type="radio" checked>男 <input type="radio">女</p><select><option>甲</option><option selected>乙</option></select>',
  ),
  highlights: html(
    "<p>请<span style='background:yellow;mso-highlight:yellow'>确认</span>和<mark>这里</mark></p>",
  ),
  'signs of a font': html(
    `<p><span style='font-family:Wingdings'>þ</span>同意 <span style='font-family:"Wingdings 2"'>£</span>不</p>`,
  ),
  powers: html(
    '<p>10<sup>5</sup> m<sup>2</sup> H<sub>2</sub>O 第1<sup>st</sup> 见<sup><a href="#n">2</a></sup> 书<sup>[3]</sup> <span>10</span><span style="vertical-align:super">n+1</span></p>',
  ),
  'letters of choices': html('<p>问</p><ol type="A"><li>上海</li><li>北京</li></ol>'),
  'lists beside their item': html('<ul><li>甲</li><ul><li>甲一</li></ul><li>乙</li></ul>'),
  'diagram with its looks': html(
    '<p>甲</p><svg width="300" height="90" xmlns="http://www.w3.org/2000/svg"><rect width="300" height="90" fill="#eee"></rect><text fill="#333">提交</text></svg><p>乙</p>',
  ),
  'diagram without its looks': html(
    '<p>甲</p><svg width="300" height="90" xmlns="http://www.w3.org/2000/svg"><rect class="x" width="300" height="90"></rect><text>提交</text></svg><p>乙</p>',
  ),
  'canvas and a film without an address': html(
    '<p>甲</p><canvas width="300" height="200"></canvas><video src="blob:https://a.cn/1" poster="https://a.cn/p.jpg"></video><video src="blob:https://a.cn/2"></video><p>乙</p>',
  ),
  'icons beside words': html(
    '<p><svg width="16" height="16"><path d="M0 0h9"></path></svg>甲 <img src="https://a.cn/i.png" width="16">乙</p>',
  ),
  'heading with its permanent link': html(
    '<h2 id="a">安装<a class="headerlink" href="#a" title="永久链接">¶</a></h2><p>甲</p>',
  ),
  'link within the page': html('<p>见<a href="#c">下文</a>和<a href="https://a.cn/b#c">别处</a>。</p>'),
  'quotation, nested': html('<blockquote><p>甲</p><blockquote><p>乙</p></blockquote></blockquote>'),
  'exported tasks': html(
    '<ul><li><div class="checkbox checkbox-on"></div> 甲</li></ul><ul><li style="--x-checked:false;"><div>乙</div></li></ul>',
  ),
  'chat answer with a table and code': html(
    '<div class="markdown"><p>对比如下：</p><div class="table-wrap"><table><thead><tr><th>项</th><th>值</th></tr></thead><tbody><tr><td><code>a</code></td><td><strong>1</strong></td></tr></tbody></table></div><pre class="not-prose"><div class="header"><span>python</span><button><svg width="20" height="20"><path d="M1 1"/></svg>复制</button></div><div class="body"><code class="whitespace-pre! language-python"><span><span>print</span>(<span>1</span>)\n</span></code></div></pre><p>其中 <code>x</code> 为 <span class="math math-inline"><span class="katex"><span class="katex-mathml"><math><semantics><mrow><mi>x</mi></mrow><annotation encoding="application/x-tex">x_1</annotation></semantics></math></span><span class="katex-html" aria-hidden="true">x1</span></span></span>。</p></div>',
  ),
  'text: list': text('- 甲\n- 乙\n  - 丙'),
  'text: stars': text('* 甲\n* 乙'),
  'text: numbers': text('1) 甲\n2) 乙'),
  'text: cells': text('姓名\t电话\n李\t138'),
  'text: paths': text('C:\\temp\\*.log\n\\\\srv\\share'),
  'text: prices': text('价格 $5，涨到 $6'),
  'text: marks of notes': text('==重点== #工作 [[甲]]'),
  'text: data': text('{\n  "a": "$x",\n  "b": [1, 2]\n}'),
  'text: formulas': text('设 $x_1=2$，则 $y$；长 $|AB|$cm，$\\vec{a}\\cdot$b'),
  'text: indented': text('    四格缩进\n\t制表'),
  'text: address': text('https://a.cn/a_b_c*d'),
  'text: dashes': text('甲\n\n\n乙\n---\n丙'),
  'text: heading': text('# 标题\n正文 **粗**'),
  'text: angle brackets': text('李雷 <lilei@example.org>; List<String> a'),
  'text: table': text('| a | b |\n| --- | --- |\n| 1 | 2 |'),
  'text: shell': text('export PATH=$HOME/bin:$PATH'),
};
