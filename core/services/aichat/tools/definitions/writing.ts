/*
 * Describes to the model a tool that is called once per section: `doc_id` links the calls and
 * `finished` ends them, so only `content` is required.
 */
import { fields, flag, text } from './parameters';

export const WRITING_TOOLS = {
  write_document: {
    description:
      '由你自己分段撰写长文（报告、方案、教程、小说、产品需求文档等），每次调用写一段。第一次传 title 和开头，返回 doc_id；之后带着 doc_id 续写；最后一段传 finished: true，会生成把文档保存为笔记的确认卡。每段写一到两章、不超过几千字，不必一次写完。',
    parameters: fields(
      {
        doc_id: text('续写时传第一次调用返回的 doc_id；开始新文档时不传'),
        title: text('文档标题，开始新文档时必填'),
        content: text('这一段的 Markdown 正文，紧接已经写过的内容'),
        finished: flag('是最后一段时为 true'),
      },
      ['content'],
    ),
  },
};
