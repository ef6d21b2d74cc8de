/*
 * Describes to the model the tools for finding, reading and changing notes, and tells it when to
 * choose which. A search gives ids and excerpts, `read_note` goes through any note by character
 * offsets, and the tools for the open note work with line numbers. The writing tools lead to a
 * confirmation card, and the exact ids and passages they need come from the reading tools. Rules
 * that span several fields stand in the descriptions, not in the schemas, so the wording is part
 * of how the tools work.
 */
import { HOW_TO_CLEAR } from '../withoutBlanks';
import { fields, integer, list, number, PAGE, TAGS, text } from './parameters';

/**
 * Shared by the reading and the summarizing of a section, so that both count lines from 1.
 */
const START_LINE = number('起始行号，从 1 开始');

/**
 * `read_note` adds `additionalProperties: false` around `fields`, which has no parameter for it.
 * With its default of 12000 characters, a note of 30000 takes at least three calls, at the maximum
 * of 24000 two. `edit_note` takes its hint on clearing a field from the module that also treats
 * blank arguments before a handler runs, so both have to agree. It requires only `id`, because a
 * field left out stays as it is; that `content` excludes `edits` and `append` is said in words
 * alone. In `edit_notes`, too, each item requires only its `id`, although a title or tags must
 * come with it.
 */
export const NOTE_TOOLS = {
  search_notes: {
    description:
      '按关键词搜索用户的笔记，匹配标题和正文。返回的是每篇开头的摘录，需要全文时用 read_note。total 是命中的总数。',
    parameters: fields(
      {
        query: text('搜索关键词。按原样连续匹配，一次用一个词或短语'),
        limit: number('返回条数，默认 5，最多 20'),
        page: PAGE,
      },
      ['query'],
    ),
  },
  read_note: {
    description:
      '按 id 读取任意一篇笔记的正文，与当前打开的是哪篇无关。结果带 next_offset 和 has_more；需要全文时沿着 next_offset 继续读，直到 has_more 为 false。搜索结果里的摘录不是全文。',
    parameters: {
      ...fields(
        {
          id: number('笔记 id，来自搜索结果或由用户指定'),
          offset: integer('正文的字符偏移：第一次为 0，之后用上次返回的 next_offset', { minimum: 0 }),
          limit: integer('读取的字符数，默认 12000', { minimum: 1, maximum: 24_000 }),
        },
        ['id'],
      ),
      additionalProperties: false,
    },
  },
  get_current_note: {
    description:
      '获取当前笔记的元信息、首尾预览和标题大纲（title、note_type、total_lines、preview_head、preview_tail），短笔记直接给出全文。长笔记的预览不是完整内容，其余部分必须用 read_current_note 或 search_in_current_note 读取。编辑之前先检查 note_type：画布笔记（whiteboard）的内容必须保持为完整、合法的画布 JSON，绝不能和普通文字拼接。',
    parameters: fields(),
  },
  read_current_note: {
    description: '按行读取当前笔记的一段。total_lines 较大、需要查看具体段落时使用。',
    parameters: fields({ start_line: START_LINE, line_count: number('读取的行数，默认 200，最多 1000') }, [
      'start_line',
    ]),
  },
  read_note_image: {
    description:
      '读取当前笔记里的一张本地图片，每次一张，你在下一轮就能看到它。只在问题涉及图片内容时使用，普通的文字问题不要调用。',
    parameters: fields(
      {
        path: text(
          '图片路径，形如 attachments/文件名 或 images/文件名；可取自 get_current_note 返回的 images',
        ),
      },
      ['path'],
    ),
  },
  search_in_current_note: {
    description: '在当前笔记里搜索关键词，返回命中的行号和上下文。在长笔记里定位段落，比逐段读取更快。',
    parameters: fields(
      {
        query: text('关键词，不区分大小写'),
        context_lines: number('每处命中前后各保留的行数，默认 3'),
        max_matches: number('最多返回的命中数，默认 8'),
      },
      ['query'],
    ),
  },
  summarize_current_note_section: {
    description:
      '把当前笔记的一个行区间压缩成摘要。它会额外调用一次模型、消耗更多 token，只在 read_current_note 一次读不下、又需要了解中段大意时使用。',
    parameters: fields(
      {
        start_line: START_LINE,
        end_line: number('结束行号（含这一行）'),
        focus: text('摘要的关注点，例如“主要论点”“数据结论”'),
      },
      ['start_line', 'end_line'],
    ),
  },
  create_note: {
    description: '为用户创建一篇新的 Markdown 笔记，会生成确认卡。',
    parameters: fields(
      {
        title: text('笔记标题'),
        content: text('笔记正文（Markdown）'),
        tags: TAGS,
        category: text('分类名称'),
      },
      ['title', 'content'],
    ),
  },
  edit_note: {
    description: [
      `修改一篇笔记，会生成确认卡。只传需要修改的字段；${HOW_TO_CLEAR}。`,
      '局部修改（改错字、改写一段、插入或删除几句话）优先用 edits，其余内容原样保留；只有整篇重写或大幅调整结构时才传完整的 content。',
      '每个 find 必须是笔记里真实存在、且只出现一次的原文（容许空格和换行的差异）；不唯一时多带一两句上下文，拿不准时先用 search_in_current_note 或 read_current_note 核对。',
      '删除：replace 传空字符串。插入：find 写相邻的原文，replace 写这段原文加上新内容。在末尾添加：用 append。',
      '形如 - [ ] [文字](app://todo/…) 的行是连着待办的任务：改它的文字、勾选或取消勾选，待办会跟着变。改写时保留这些链接。',
      '本工具不能修改画布笔记的正文，画布只能用画布工具修改。',
    ].join('\n'),
    parameters: fields(
      {
        id: number('笔记 id'),
        title: text('新标题'),
        edits: list(
          fields(
            { find: text('要替换的原文，在笔记中只出现一次'), replace: text('替换成的内容（Markdown）') },
            ['find', 'replace'],
          ),
          '局部修改，按顺序应用',
        ),
        append: text('追加到正文末尾的 Markdown，可以和 edits 一起用'),
        content: text('整篇新正文，只用于普通 Markdown 笔记；不能和 edits 或 append 同时使用'),
        tags: text('修改后的全部标签，多个用英文逗号分隔'),
        category: text('新的分类名称'),
      },
      ['id'],
    ),
  },
  edit_notes: {
    description:
      '批量修改多篇笔记的标题或标签。用户会看到一张汇总的确认卡，可以逐条勾选后一起应用。不能修改正文（正文用 edit_note 逐篇修改），也不能修改画布笔记。先从 search_notes 的结果或用户当前的选择里拿到准确的笔记 id。',
    parameters: fields(
      {
        edits: list(
          fields(
            {
              id: number('笔记 id'),
              title: text('新标题'),
              tags: text('修改后的全部标签，多个用英文逗号分隔'),
            },
            ['id'],
          ),
          '每篇笔记一项，title 和 tags 至少给一个；要清空标签时，这一项只给 id 和 tags',
        ),
      },
      ['edits'],
    ),
  },
};
