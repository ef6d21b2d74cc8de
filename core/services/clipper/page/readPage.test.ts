import { expect, it } from 'vitest';
import { readPage } from './readPage';

const TEXT = '这是一段足够长的正文，讲的是怎样把网页保存成笔记。'.repeat(12);
const read = (html: string, url = 'https://example.com/a') => readPage({ job: 'article', html, url });

it('finds the article of a page without html and body tags, with lazy pictures and the language of code', async () => {
  const page = await read(`<title>标题</title><nav>菜单</nav><article><p>${TEXT}</p>
    <p><img src="data:image/gif;base64,R0" data-src="/real"></p><pre><code class="language-go">x := 1</code></pre>`);
  expect(page).toMatchObject({ title: '标题', siteName: 'example.com' });
  expect(page?.markdown).toBe(`${TEXT}\n\n![](https://example.com/real)\n\n\`\`\`go\nx := 1\n\`\`\``);
});

it("follows a site's rule unless its element is nearly empty", async () => {
  const html = (body: string) =>
    `<b id="activity-name">题</b><b id="js_name">作者</b><div id="js_content" hidden>${body}</div><p>${TEXT}</p>`;
  const url = 'https://mp.weixin.qq.com/s/1';
  const body = '字'.repeat(51);
  expect(await read(html(body), url)).toMatchObject({ title: '题', byline: '作者', markdown: body });
  expect((await read(html('短'), url))?.markdown).toContain(TEXT);
});
