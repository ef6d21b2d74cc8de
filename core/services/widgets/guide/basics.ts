/*
 * Builds the opening part of the guide: what a widget is, what its sandbox allows, how its
 * manifest looks and how it should use the three sizes. It is a single Markdown string, put
 * together once when the module loads. Names and limits that the manifest module defines are
 * inserted from there, so the text follows them, while the explanations beside them are kept here
 * by hand.
 */
import type { WidgetSize } from '../../../../common/types/widgets/widget';
import { WIDGET_ICON_NAMES } from '../../../../common/widgetVocabulary';
import { LIBS, MANIFEST_TYPE, MAX_HOSTS, PERMISSIONS, SIZES } from '../manifest';
import { listed } from './listed';

/**
 * Keyed by the size type, so a new size does not compile until it has a rule here. The end of the
 * text puts out one line for each entry of SIZES.
 */
const SIZE_RULES: Readonly<Record<WidgetSize, string>> = {
  compact:
    '首页卡片（用户也叫它首页面板）。高约 120–200px，最多约 320px。以查看为主：一两个关键数字或状态，至多一两个常用的一键操作（打卡、+1、标记完成），点击后立即写入并刷新。不放表单、列表管理和设置；用户明确要求放到卡片上的功能除外，但仍要紧凑。',
  medium: '嵌在笔记正文里，或显示在桌面小窗中。高度随内容，尽量不超过 600px，提供主要功能。',
  full: '在组件主页打开的实例。填满可用空间，提供完整的管理、编辑和统计。',
};

/**
 * Only some permissions have a word of explanation; listed() shows the others by name alone.
 */
const PERMISSION_MEANINGS = {
  'net:fetch': '联网',
  notify: '系统通知和定时提醒',
  files: '打开、保存文件的对话框',
};

/**
 * Backticks are escaped because the text is itself a template literal, and the doubled backslash
 * in the rule about closing tags comes out as a single one. That rule matters because an HTML
 * parser ends a script element at its closing tag even inside a JSON string. The example manifest
 * has to stay valid JSON after the sizes are inserted, as the guide's test parses it out of the
 * finished text.
 */
export const BASICS = `# Zezar 组件开发规范

组件是笔记应用里的小应用：可以记录和整理数据、联网获取信息、定时提醒、导入导出文件，也可以汇总其他组件的数据以及用户的笔记和待办。一个组件就是一份完整的单文件 HTML 文档，脚本和样式全部内联。

## 组件与实例

- 一个组件可以有多个实例，例如闪卡组件每种语言一个实例。
- 数据属于实例：\`zezar.data\` 读写的永远是当前实例。代码不要区分实例，也不要自己记录正在显示哪一套数据。
- 同一个实例可能同时显示在组件主页、笔记、首页和桌面小窗里，用 \`subscribe\` 保持一致。
- 修改代码对所有实例生效，所以数据结构必须保持兼容。

## 运行环境

- 组件运行在沙箱 iframe 中，不能直接联网：fetch、XHR、WebSocket、WebRTC、外部脚本和样式表、远程图片和字体都不可用。网络数据只能通过 \`zezar.net.fetch\` 获取；图片用内联 SVG、\`data:\` 或 \`blob:\` 地址。eval 和 new Function 也不可用。
- 没有 localStorage、sessionStorage、IndexedDB 和 Cookie：数据用 \`zezar.data\`，界面状态用 \`zezar.state\`。
- alert、confirm、prompt 在沙箱里不可用，改用 \`zezar.ui.toast\` 和 \`zezar.ui.confirm\`。
- 不能打开新窗口或跳转，表单不会发送到任何地址：请监听 \`submit\` 事件并调用 \`event.preventDefault()\`。
- 不要重新加载自己：\`location.reload()\` 会得到 403，组件随之消失。需要刷新时重新查询数据并渲染。
- 宿主已经注入了基础样式、SDK（全局对象 \`zezar\`）和清单里声明的库，不要再引入。

## 组件清单（必须）

清单是一段 JSON，放在 \`<head>\` 的最前面（文字中的 \`</\` 要写成 \`<\\/\`）：

\`\`\`html
<script type="${MANIFEST_TYPE}">
{
  "name": "读书记录",
  "description": "记下读过的书和进度。",
  "help": "点击 **添加** 记录一本书。",
  "icon": "book",
  "sizes": ${JSON.stringify(SIZES)},
  "libs": ["preact"],
  "data": { "books": { "title": "text", "pages": "number", "finished": "boolean" } },
  "imports": [],
  "permissions": [],
  "network": []
}
</script>
\`\`\`

- \`name\`：简短的名称。\`description\`：一句话，显示在组件主页顶部。\`help\`：Markdown 使用说明，显示在组件主页的帮助里。
- \`icon\`：选最贴切的一个单色图标，不要用 emoji：${listed(WIDGET_ICON_NAMES, { widget: '通用' })}。
- \`sizes\`：支持的尺寸，取自 ${listed(SIZES)}。
- \`libs\`：只列出用到的，取自 ${listed(LIBS)}。
- \`data\`：各集合的字段和类型（\`text\`、\`number\`、\`boolean\`、\`date\`、\`json\`、\`ref:集合名\`），仅作说明，不做校验。
- \`imports\`：要读取的其他组件的数据，每项写作 \`组件id.集合名\`，只读；没有就留空列表。
- \`permissions\`：越少越好，取自 ${listed(PERMISSIONS, PERMISSION_MEANINGS)}。
- \`network\`：声明了 \`net:fetch\` 就必须列出要访问的域名（最多 ${MAX_HOSTS} 个，只写域名，可用 \`*.\` 开头包含子域名），仅限 https。用户首次使用时会看到这些域名并决定是否允许。优先选不需要密钥的公开服务（天气、汇率、转成 JSON 的订阅源、公开的代码托管和百科接口）；需要密钥时，让用户在组件自己的设置里填写，存进 \`zezar.data\`。

## 三种尺寸

按 \`zezar.env.size\` 渲染；根元素带有 \`data-size\` 属性，可在样式里使用。

${SIZES.map((size) => `- \`${size}\`：${SIZE_RULES[size]}`).join('\n')}`;
