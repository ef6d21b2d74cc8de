/*
 * Describes to the model the tools that read, create and change whiteboards. An update by `patch`
 * needs element ids, so a read comes first; creating and updating both end in a confirmation card
 * once the drawing has passed a trial rendering.
 */
import { choice, fields, number, text } from './parameters';

// The shapes of these two are taught by the skill: as schemas they would be longer than all other tools together.
const CANVAS = {
  type: 'object',
  description:
    '画布原语树：{"title"?,"layout"?,"children":[…],"connectors"?}。传对象，不要传字符串；写法见画布原语手册',
};
/**
 * Without `properties` the schema lets any object through; a `?` in the description marks the
 * names that may be left out.
 */
const PATCH = {
  type: 'object',
  description:
    '按元素 id 做局部修改：{"updates":[{"id","changes","svgSource"?}],"remove":[元素 id],"add"?:[新元素],"reroute"?:[连线 id]}',
};
const MERMAID = text('Mermaid 源码，代替 canvas 使用');

/**
 * That an update takes only one of `canvas`, `mermaid` and `patch` stands in its description; the
 * schema does not enforce it.
 */
export const CANVAS_TOOLS = {
  read_whiteboard: {
    description:
      '列出画布上已有的元素（id、类型、位置、尺寸、文字、颜色）和整体范围。做局部修改之前先读取，再按元素 id 写 patch。',
    parameters: fields({ note_id: number('画布笔记的 id；不传则读取当前打开的画布') }),
  },
  create_whiteboard: {
    description:
      '创建一张新画布，内容由你直接写出：结构化内容用 canvas，时序图、类图、状态图、ER 图用 mermaid。提交后会实际渲染一次：报错会原样返回，改正后重新调用；通过后生成确认卡。',
    parameters: fields({ title: text('画布标题'), canvas: CANVAS, mermaid: MERMAID }, ['title']),
  },
  update_whiteboard: {
    description:
      '修改已有画布：用 canvas 或 mermaid 追加、重画，或用 patch 做局部修改，三者一次只给一种。patch 里的元素 id 来自 read_whiteboard。和新建画布一样，先经过渲染检查，通过后生成确认卡。',
    parameters: fields({
      target_note_id: number('目标画布的笔记 id；不传则修改当前画布'),
      mode: choice(
        ['append', 'replace'],
        'canvas 或 mermaid 的写入方式：append 追加到现有内容右侧（默认），replace 替换整张画布',
      ),
      canvas: CANVAS,
      mermaid: MERMAID,
      patch: PATCH,
    }),
  },
};
