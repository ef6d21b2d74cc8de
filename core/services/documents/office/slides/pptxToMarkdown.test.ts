import { expect, it } from 'vitest';
import { zipWith } from '../../../../../tests/support/officeFiles';
import { ImageBudget } from '../../textUtils';
import { pptxToMarkdown } from './pptxToMarkdown';

const box = (text: string) => `<sp><p><t>${text}</t></p></sp>`;

it('follows the order of the presentation and of groups; a lost slide keeps its number', async () => {
  const file = zipWith({
    'ppt/presentation.xml': `<all xmlns:r="r">${['c', 'unknown', 'b', 'a'].map((id) => `<sldId id="1" r:id="${id}"/>`).join('')}</all>`,
    'ppt/_rels/presentation.xml.rels': `<all><Relationship Id="a" Target="slides/1.xml"/>
      <Relationship Id="b" Target="slides/lost.xml"/><Relationship Id="c" Target="/ppt/slides/3.xml"/></all>`,
    'ppt/slides/1.xml': `<sld><spTree>${box('a')}<grpSp><grpSp>${box('b')}</grpSp></grpSp><graphicFrame/>${box('- c')}</spTree></sld>`,
    'ppt/slides/3.xml':
      '<sld><spTree><sp><ph type="subTitle"/><p><t>副</t><t>题</t><br/><r><t>二</t></r></p></sp></spTree></sld>',
  });
  const { markdown } = await pptxToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toBe('## 副题 二\n\n## 第 3 页\n\na\n\nb\n\n\\- c');
});
