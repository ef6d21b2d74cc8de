/*
 * Holds the reference of the SDK that widgets program against, as one Markdown string put together
 * when the module loads. Limits and choices such as the insert maximum, list sizes, quotas,
 * request methods and repeats are inserted from the modules that define them, so those follow a
 * change by themselves. Other figures, such as the 5MB response and the 10MB file, are plain text
 * and have to be changed by hand with the code they describe. The result becomes the second part
 * of the full guide, after the basics.
 */
import { MAX_INSERT } from '../calls/data';
import { LISTED_NOTES } from '../calls/notes';
import { LISTED_TODOS } from '../calls/todos';
import { AI_QUOTA, NOTIFY_QUOTA } from '../DailyQuota';
import { METHODS } from '../net/request';
import { REQUESTS_PER_MINUTE } from '../net/WidgetNet';
import { REPEATS } from '../scheduler/nextOccurrence';
import { MAX_DATA_LENGTH } from '../scheduler/scheduleItem';
import { MAX_REMINDERS } from '../scheduler/WidgetScheduler';
import { listed } from './listed';

export const SDK_REFERENCE = `## SDK：全局对象 zezar

所有调用都返回 Promise，失败时的错误带有 \`message\` 和 \`code\`。只有 \`collection\`、\`from\`、\`subscribe\` 和 \`on\` 立即返回；后两者返回取消监听的函数。

### 数据

\`\`\`js
const books = zezar.data.collection('books'); // 集合名：英文字母、数字、_ 和 -，以字母或 _ 开头
await books.query({ where: { finished: false, pages: { gte: 100 } }, orderBy: '_createdAt', desc: true, limit: 20, offset: 0 });
await books.get(id);                       // 记录，或 null
await books.insert({ title: '活着' });      // 返回这条记录；传列表则返回列表，一次最多 ${MAX_INSERT} 条
await books.update(id, { pages: 191 });    // 合并；设为 null 的字段会被删除
await books.replace(id, { title: '活着' }); // 整条替换
await books.remove(id);
const stop = books.subscribe(reload);      // 组件自己、其他窗口或同步改了数据时调用，收到后重新查询
await zezar.data.collections();            // [{ collection, count }]
\`\`\`

- \`where\` 的值可以直接写（严格相等），也可以对每个字段用 \`gt\`、\`gte\`、\`lt\`、\`lte\`、\`ne\`、\`in\`（列表）、\`contains\`（文字，不分大小写）；\`in\` 和 \`ne\` 要单独使用。
- \`orderBy\` 可以是任意字段，或 \`_createdAt\`、\`_updatedAt\`、\`_sortKey\`；缺少该字段的记录总在最后。不指定时按 \`_sortKey\`、创建时间排序。
- 记录是平铺的业务字段，加上 \`_id\`、\`_createdAt\`、\`_updatedAt\`（毫秒）和 \`_sortKey\`（文字，可写，用于手动排序）。其他以 \`_\` 开头的字段写入时会被忽略。日期存为 ISO 文字或毫秒，对象按 JSON 保存。

### 笔记与待办（需要对应的权限）

- \`zezar.notes.list({ search, tag, limit, withContent })\`；\`{ source: 'clip' }\` 只列出剪藏的笔记，最新的在前。笔记带有 \`id\`、\`syncId\`、\`title\`、\`tags\`、\`createdAt\`、\`updatedAt\` 和 \`source\`（剪藏为 \`{ type: 'clip', url, site, kind, clippedAt }\`，其余为 null）；用 \`zezar.ui.openNote(note.syncId)\` 打开。
- \`zezar.notes.get(id)\` 返回带 \`content\` 的笔记或 null；\`zezar.notes.create({ title, content, tags })\`；\`zezar.notes.update(id, { title, content })\`。
- \`zezar.todos.list({ filter, tag, limit })\`，\`filter\` 为 \`all\`、\`pending\`、\`completed\` 或 \`today\`。待办带有 \`id\`、\`content\`、\`due_date\`、\`tags\`（逗号分隔）以及值为 0 或 1 的 \`is_completed\`、\`is_important\`、\`is_urgent\`。已完成的带有 \`completed_at\`（UTC）；重复待办（\`repeat_type\` 不为 \`none\`）总是未完成，完成过的日期在 \`completions\` 里，是 JSON 文字，如 \`["2026-12-31"]\`，统计时要一并计入。
- 不写 \`limit\` 时只返回 ${LISTED_NOTES.fallback} 条笔记、${LISTED_TODOS.fallback} 条待办；最多可写 ${LISTED_NOTES.max} 和 ${LISTED_TODOS.max}。统计之前要写上，并在达到上限时说明不完整。
- 时间都是 UTC。\`createdAt\` 和 \`updatedAt\` 常写作 \`2026-03-01 08:30:00\`，没有时区标记，要用 \`new Date(time.includes('T') ? time : time.replace(' ', 'T') + 'Z')\` 读取；\`due_date\` 是这样的一天 \`2026-03-01\`（用户当地的日期），或带 \`Z\` 的时间。
- \`zezar.todos.create({ content, due_date, is_important })\`；\`zezar.todos.update(id, { is_completed: true })\`。
- 没有对应的读取权限时，\`update\` 只返回 id。能读取笔记或待办的组件，写入的正文和待办说明里只能新增来自已允许网站的图片和录音，否则以 \`NET_HOST_NOT_ALLOWED\` 失败。

### AI（需要 \`ai:complete\`）

\`zezar.ai.complete(prompt, { system, json, temperature })\` 返回文字；\`json: true\` 时返回解析好的对象。每天限 ${AI_QUOTA.limit} 次，只在用户明确点击时调用。

### 联网（需要 \`net:fetch\` 和 \`network\`）

\`zezar.net.fetch(url, { method, headers, body, responseType })\` 返回 \`{ ok, status, statusText, url, headers, data }\`。

- \`method\` 为 ${METHODS.join('、')}；不能设置 Cookie、Origin 等请求头；对象形式的 \`body\` 按 JSON 发送；\`responseType\` 为 \`auto\`（按内容类型解析 JSON）、\`json\`、\`text\` 或 \`base64\`。
- 用户允许之前，调用会以 \`NETWORK_APPROVAL_REQUIRED\` 失败；允许之后组件会自动重新加载。
- 只能访问声明过的 https 域名，不能访问本机和局域网；响应最大 5MB；每分钟最多 ${REQUESTS_PER_MINUTE} 次。
- 把取到的数据连同获取时间缓存到 \`zezar.data\`，先显示缓存再刷新。离线、失败或尚未允许时显示易懂的提示和重试按钮，绝不能一片空白。

### 通知与提醒（需要 \`notify\`）

- \`zezar.notify(title, body)\` 立即发送系统通知，每天最多 ${NOTIFY_QUOTA.limit} 条。
- \`zezar.schedule.set({ id, at, repeat, title, body, data })\`：\`id\` 由英文字母、数字、_ 和 - 组成，相同的 id 会替换之前的提醒；\`at\` 是 ISO 时间或毫秒；\`repeat\` 为 null（一次，须晚于现在）或 ${listed(REPEATS)}；\`data\` 是 JSON 不超过 ${MAX_DATA_LENGTH} 个字符的对象。每个实例最多 ${MAX_REMINDERS} 个。
- \`zezar.schedule.list()\` 返回提醒列表，\`at\` 是下一次的毫秒时间；\`zezar.schedule.remove(id)\` 删除提醒。
- \`zezar.on('schedule', ({ id, title, body, data }) => …)\`：组件正在显示时，提醒到点会收到。
- 组件关闭或应用最小化时提醒照常在后台触发，点击通知会打开组件；提醒只保存在这台设备上。
- 时间和开关由用户设置，界面上要显示下一次提醒；不要在加载时无条件创建提醒。

### 文件（需要 \`files\`，只在用户点击时调用）

- \`zezar.files.pick({ accept: ['csv'], multiple, as })\`：文本文件返回 \`[{ name, size, type, lastModified, text }]\`，其他文件把 \`text\` 换成 \`base64\`（\`as: 'base64'\` 可强制）；取消时返回空列表。每个文件最大 10MB。
- \`zezar.files.save({ name, content })\` 打开保存对话框，返回 \`{ saved: true, name }\` 或 \`{ saved: false }\`；非文本内容传 base64 并加上 \`encoding: 'base64'\`。
- 导入时先预览解析结果再写入，并告知新增和跳过了多少条。

### 剪贴板（需要 \`clipboard:write\`）

\`zezar.clipboard.write(text)\`。

### 其他组件的数据（只读，需要 \`imports\`）

\`zezar.widgets.instances(widgetId)\` 返回 \`[{ id, name, widgetName }]\`；\`zezar.data.from(instanceId).collection(name)\` 可以查询和订阅。让用户选择汇总哪个实例，把选择存进 \`zezar.state\`。被引用的组件可能还没有实例或数据，要有空状态。

### 预览限制

生成之后，应用会自动在预览中运行组件。预览里，联网、通知、设置和删除提醒、文件、剪贴板、AI 以及修改笔记和待办都会以 \`PREVIEW_ONLY\` 失败。这些调用必须放在 try/catch 里，失败时显示占位内容或提示，不能崩溃或空白。未捕获的错误、\`console.error\`、error 类型的 toast、白屏、横向溢出，以及小于 10px、被裁切或对比度不足的文字，都会使预览检查不通过。

### 界面与环境

- \`zezar.ui.toast(message, { type })\`，\`type\` 为 \`info\`、\`success\`、\`warning\` 或 \`error\`；\`zezar.ui.confirm(message)\` 返回是否确认，一次只能问一个问题，同时再问直接得到 false；\`zezar.ui.openNote(id)\`。
- \`zezar.state.get(key)\`（没有时为 null）、\`zezar.state.set(key, value)\`：这个实例的界面状态，每种显示位置各存一份，不参与同步。用户去看别的内容时组件会随页面关闭，所以没写完的输入也要存在这里，再次打开时放回原处。
- \`zezar.env\`：\`{ instanceId, instanceName, size, surface, theme, locale }\`，\`theme\` 为 \`light\` 或 \`dark\`；\`instanceName\` 和主题色在 \`await zezar.ready\` 之后才有。\`zezar.on('env', (env) => …)\` 监听主题等变化。\`zezar.version\` 是 SDK 的版本号。`;
