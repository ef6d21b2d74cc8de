// What programs put on the clipboard when words are copied from them. Add each kind that was read wrongly.
const html = (markup, text = markup.replace(/<[^>]+>/g, '')) => ({ 'text/html': markup, 'text/plain': text });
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
  'mail laid out by tables': html(
    '<table width="600"><tr><td><table><tr><td><h2>报销通知</h2><p>各位同事：</p><p>请在<b>周五</b>前提交。</p></td></tr><tr><td><table border="1"><tr><td>项目</td><td>金额</td></tr><tr><td>餐饮</td><td>800</td></tr></table></td></tr></table></td></tr></table>',
  ),
  'table with merged cells': html(
    '<table><tr><td colspan="2"><b>合计</b></td></tr><tr><td>甲</td><td>1</td></tr></table>',
  ),
  'table with heads': html(
    '<table><tr><th>姓名</th><th>电话</th></tr><tr><td>李*雷</td><td>138_0000</td></tr></table>',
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
