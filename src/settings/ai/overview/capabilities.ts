/*
 * Describes as plain data what the assistant can do: texts, icon, example prompt and, where they
 * apply, a switch and a link. The cards are drawn from this list, so a new capability needs an
 * entry here and no new markup. Types and data stay together, which lets the compiler check each
 * entry.
 */
import { ZezarNoteIcon, ZezarTodoIcon, ZezarWhiteboardIcon } from '../../../icons/appIcons';
import { MemoryIcon } from '../../../icons/assistantIcons';
import { type AppIcon, outlined } from '../../../icons/createAppIcon';
import { EditIcon } from '../../../icons/listIcons';
import { WidgetIcon } from '../../../icons/widgetIcons';
import { EyeIcon } from '../../shared/form/eyeIcons';
import { WEB_SECTION } from '../sections';

/**
 * The names are also fields of the AI configuration. A name added here makes every
 * Readonly<Record<CapabilitySwitch, boolean>> require an entry for it.
 */
export type CapabilitySwitch = 'webSearchEnabled' | 'visionEnabled';

/**
 * A label with one of two targets: the id of an element to scroll to, or the value of a settings
 * tab. The card tests for anchor first, so an entry with both would never change the tab.
 */
export type CapabilityLink = { readonly label: string } & (
  | { readonly anchor: string }
  | { readonly settingsTab: number }
);

export interface Capability {
  /**
   * Used as React key in the list, so it must be unique.
   */
  readonly id: string;
  /** Takes two columns where there is room. */
  readonly wide?: true;
  readonly icon: AppIcon;
  /**
   * Also names the card's group and its switch for screen readers.
   */
  readonly title: string;
  readonly desc: string;
  /**
   * Unordered examples or topics, shown as grey labels.
   */
  readonly chips?: readonly string[];
  /** The stages of the work, in order. */
  readonly pipeline?: readonly string[];
  /**
   * Left out where nothing can be switched off; the card then has no switch and counts as on.
   */
  readonly toggle?: CapabilitySwitch;
  /**
   * May stand beside a toggle, as in 'web', or without one, as in 'memory'.
   */
  readonly link?: CapabilityLink;
  /** Put into the assistant's input, for the user to change and send. */
  readonly prompt: string;
}

/**
 * Goes to setSettingsTabValue as it is, so it must change along with the numbering of the settings
 * tabs.
 */
const MEMORY_TAB = 5;

const GlobeIcon = outlined(
  'GlobeIcon',
  'M3.5 12a8.5 8.5 0 1 0 17 0a8.5 8.5 0 1 0-17 0h17M12 3.5c-4.6 4.6-4.6 12.4 0 17c4.6-4.6 4.6-12.4 0-17',
);

/**
 * The order here is the order on the page. 'vision' has a toggle and no link, so its card carries
 * a search label of its own; 'web' has both and goes without, as its link leads to the section
 * meant for it.
 */
export const AI_CAPABILITY_CARDS: readonly Capability[] = [
  {
    id: 'writing',
    wide: true,
    icon: EditIcon,
    title: '长文写作',
    desc: '小说、PRD、调研报告都行。先规划大纲，再一章一章写，每章都带着前文摘要，几万字也前后连贯。',
    chips: ['小说', 'PRD', '调研报告', '方案', '复盘', '教程', '架构设计'],
    pipeline: ['规划大纲', '分章写作', '滚动摘要', '合并成稿'],
    prompt:
      '写一篇约 8000 字的短篇小说，分章节：一座总在下雨的图书馆，管理员负责整理读者留下的记忆。写完存成一篇新笔记。',
  },
  {
    id: 'whiteboard',
    icon: ZezarWhiteboardIcon,
    title: '画画布',
    desc: '把文字画成图、调整已有图形，或解释当前画布。打开画布后，点右上角 AI 就能选择示例。',
    chips: ['思维导图', '流程图', '架构图', '文字成图', '局部改图', '读图总结'],
    prompt: '新建一张画布，画一幅思维导图：如何在一个月内读完并吸收一本书。',
  },
  {
    id: 'widget',
    icon: WidgetIcon,
    title: '给自己做工具',
    desc: '想要一个能联网看天气汇率、按时提醒、导入账单、汇总读书数据的小工具？说出来，它会写代码、在沙箱里试运行、出错自己修。',
    pipeline: ['生成', '试运行', '自动修复'],
    prompt: '帮我做一个读书打卡组件：记录每天读了多少页，并显示本月连续打卡的天数。',
  },
  {
    id: 'notes',
    icon: ZezarNoteIcon,
    title: '整理笔记',
    desc: '搜索、读完一篇很长的笔记、改写段落，或一次给一批笔记补标题和标签。',
    chips: ['搜索', '长文阅读', '改写', '批量打标签'],
    prompt: '找出我最近一周写的笔记，总结每篇的要点，再给没有标签的笔记加上合适的标签。',
  },
  {
    id: 'todos',
    icon: ZezarTodoIcon,
    title: '规划待办',
    desc: '读取今天和逾期的待办，按重要紧急排好顺序；也能把一个大目标拆成一串待办。',
    prompt: '看看我今天的和已经逾期的待办，帮我排出今天的处理顺序。',
  },
  {
    id: 'memory',
    icon: MemoryIcon,
    title: '长期记忆',
    desc: '记住你的偏好、背景和正在做的事，下次不用再解释一遍。',
    link: { label: '管理记忆', settingsTab: MEMORY_TAB },
    prompt: '请记住：我喜欢简洁的要点式回答，除非我让你展开讲。',
  },
  {
    id: 'web',
    icon: GlobeIcon,
    title: '联网搜索',
    desc: '需要最新信息时自己上网查，长文写作也会用它找资料。',
    toggle: 'webSearchEnabled',
    link: { label: '配置搜索服务', anchor: WEB_SECTION },
    prompt: '搜索最近一周重要的 AI 新闻，整理成一篇笔记。',
  },
  {
    id: 'vision',
    icon: EyeIcon,
    title: '看懂图片',
    desc: '读笔记里的截图和照片，也可以直接把图片拖进对话框。需要模型支持视觉。',
    toggle: 'visionEnabled',
    prompt: '看看当前笔记里的图片，告诉我上面都是什么内容。',
  },
];
