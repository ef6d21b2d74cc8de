/*
 * Describes to the model the tools for widgets, which are small apps in a single HTML text, and
 * for their instances, which hold the data. The usual path is to list the widgets, read one with
 * its sample records, and then change its code or write records in the same shape. New and changed
 * code has to pass a trial run before the user gets a card to confirm.
 */
import { fields, flag, list, number, text } from './parameters';

/**
 * An update reaches all instances while their data stays, so its code must still read the old
 * records. The schema requires `id` and `summary` but neither `edits` nor `code`, as either will
 * do. The items of `records` are plain objects because each widget decides on its own fields.
 */
export const WIDGET_TOOLS = {
  list_widgets: {
    description:
      '列出用户的组件（由 AI 编写的小应用）和它们的实例。一个组件可以有多个实例，数据属于实例：例如一个闪卡组件，每种语言各有一个实例。',
    parameters: fields(),
  },
  get_widget: {
    description:
      '读取组件的清单（manifest）、单文件 HTML 代码和每个实例的示例数据。回答关于组件的问题、修改组件或向实例写入数据之前，先用它了解数据结构。',
    parameters: fields(
      {
        id: text('组件 id，来自 list_widgets 或上下文'),
        include_code: flag('是否返回代码，默认 true'),
        sample_size: number('每个集合返回的示例记录数，默认 5'),
      },
      ['id'],
    ),
  },
  create_widget: {
    description:
      '创建组件。由你按照 widgets 技能里的组件开发指南写出完整的单文件 HTML。草稿会在沙箱里按声明的每种尺寸、分别在浅色和深色主题下预跑：报错、白屏或横向溢出会原样返回，修复后重新调用；通过后生成确认卡。用户确认后，组件会固定到侧边栏，并创建第一个实例。',
    parameters: fields(
      { code: text('完整的组件 HTML，包含 manifest'), instance_name: text('第一个实例的名称') },
      ['code'],
    ),
  },
  update_widget: {
    description:
      '修改已有组件的代码。修改对所有实例生效并保留它们的数据，所以数据结构必须保持兼容。先用 get_widget 读取当前代码；小改动用 edits，大改动传完整的 code。和新建组件一样，预跑通过后才生成确认卡。',
    parameters: fields(
      {
        id: text('组件 id'),
        summary: text('用一句话说明改了什么，会显示在确认卡和版本记录里'),
        edits: list(
          fields(
            {
              search: text('要替换的代码，必须与当前代码逐字一致，且只出现一次'),
              replace: text('替换成的代码'),
            },
            ['search', 'replace'],
          ),
          '局部修改，按顺序应用',
        ),
        code: text('完整的新 HTML，代替 edits 使用'),
        instance_id: text('预跑时使用哪个实例的数据副本，默认第一个实例'),
      },
      ['id', 'summary'],
    ),
  },
  create_widget_instance: {
    description: '给已有组件添加一个数据独立的新实例，不需要写新代码。会生成确认卡。',
    parameters: fields({ widget_id: text('组件 id'), name: text('新实例的名称') }, ['widget_id', 'name']),
  },
  add_widget_records: {
    description:
      '向组件实例批量写入记录，例如把笔记里的单词做成闪卡。先用 get_widget 核对集合名和字段结构，记录的字段要与示例记录一致。会生成确认卡。',
    parameters: fields(
      {
        instance_id: text('实例 id'),
        collection: text('集合名，即组件代码里使用的名称'),
        records: list({ type: 'object' }, '要写入的记录，每条是一个由字段组成的对象'),
      },
      ['instance_id', 'collection', 'records'],
    ),
  },
};
