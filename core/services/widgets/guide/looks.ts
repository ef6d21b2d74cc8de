/*
 * Builds the part of the guide on bundled libraries and base styles. The names come from the
 * manifest module and the shared widget vocabulary, and the notes here are attached to them by key
 * as the string is put together on load.
 */
import type { WidgetLibrary } from '../../../../common/types/widgets/widget';
import { WIDGET_STYLE_CLASSES, WIDGET_STYLE_VARIABLES } from '../../../../common/widgetVocabulary';
import { LIBS } from '../manifest';
import { listed } from './listed';

/**
 * Typed by library, so adding one to the type requires a note here.
 */
const LIBRARY_NOTES: Readonly<Record<WidgetLibrary, string>> = {
  preact:
    '`const { html, render, useState, useEffect, useMemo, useRef, useCallback, useReducer } = htmPreact;` 用 `html` 标签模板写界面，子组件也写在模板里，事件写作 `onClick`、`onInput`。推荐每个组件都使用。',
  dayjs: '`dayjs`，不带插件和中文语言包。',
  marked: '`marked.parse(markdown)`。',
  'ts-fsrs':
    '`const { fsrs, createEmptyCard, Rating } = FSRS;` 存过的卡片读回来时日期是文字，要先转回 Date。',
  sortablejs:
    '`Sortable`，拖动排序。和 preact 一起用时，在 `onEnd` 里先把被拖动的元素放回原位，再通过修改数据重新渲染。',
  'chart.js': '`Chart`。重绘或卸载之前先 `destroy()`；颜色从 CSS 变量读取。',
};

/**
 * Names without an entry, here and in the classes below, are still listed, just without an
 * explanation.
 */
const VARIABLE_MEANINGS = {
  '--pe-primary': '用户的主题色，不要直接用作文字颜色',
  '--pe-primary-text': '用作文字的主题色',
  '--pe-primary-fill': '衬在白色文字下的主题色',
  '--pe-radius': '12px',
  '--pe-radius-sm': '8px',
};

const CLASS_MEANINGS = {
  'pe-card': '卡片容器',
  'pe-title': '标题',
  'pe-muted': '次要文字',
  'pe-small': '小字',
  'pe-empty': '空状态',
  'pe-btn-ghost': '无边框',
  'pe-chip': '标签',
  'pe-row': '带间距的横向 flex',
  'pe-col': '纵向 flex',
  'pe-grow': '占满剩余空间',
};

/**
 * An escaped \${ reaches the reader as sample code, while a plain one is evaluated on load.
 * Dropping a backslash in the Item example would make this module look for book or select itself
 * and fail.
 */
export const LOOKS = `## 预置库

在清单的 \`libs\` 里声明，然后通过全局变量使用：

${LIBS.map((library) => `- \`${library}\`：${LIBRARY_NOTES[library]}`).join('\n')}

\`\`\`js
const Item = ({ book }) => html\`<li onClick=\${() => select(book)}>\${book.title}</li>\`;
render(html\`<ul>\${list.map((book) => html\`<\${Item} key=\${book._id} book=\${book} />\`)}</ul>\`, document.getElementById('app'));
\`\`\`

## 基础样式

页面背景透明，与笔记融为一体，\`body\` 没有边距。深色模式由宿主切换，使用下面的变量就会自动适配，不要写死颜色。

- 变量：${listed(WIDGET_STYLE_VARIABLES, VARIABLE_MEANINGS)}。
- 类：${listed(WIDGET_STYLE_CLASSES, CLASS_MEANINGS)}。`;
