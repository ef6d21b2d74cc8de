/*
 * Holds the catalogue of editor commands, each with its group, its label and the data that says
 * what it does. The data comes in three kinds: Markdown to write, a type that stands for a richer
 * control, or a request to the assistant. The catalogue runs nothing itself; tools and panels read
 * an entry and act on it. The keys are the ids by which the rest of the code names a command, and
 * findCommand takes a plain string to its entry.
 */
import { ZezarSparkleIcon, ZezarTodoIcon, ZezarWhiteboardIcon } from '../../icons/appIcons';
import * as icons from '../../icons/commandIcons';
import type { AppIcon } from '../../icons/createAppIcon';
import { ListIcon, WidgetIcon } from '../../icons/widgetIcons';

interface CommandFace {
  readonly group: 'paragraph' | 'inline' | 'list' | 'insert' | 'ext' | 'ai';
  /**
   * Used as the title of the button as well, for instance by TextTool.
   */
  readonly label: string;
}

/** Writes Markdown, the same way each time. */
export type TextCommand = CommandFace & { readonly icon: AppIcon } & (
    | { readonly inline: readonly [prefix: string, suffix: string, placeholder: string] }
    | { readonly block: string }
    | { readonly insert: string }
  );

/** Needs more of the toolbar than a text: a menu, a dialog, a mode. */
export interface SpecialCommand extends CommandFace {
  /**
   * Optional because heading, code block, image and audio have none here. Their buttons have to
   * bring a face of their own, as HeadingTool does with its H and CodeBlockTool with
   * CodeBlockIcon.
   */
  readonly icon?: AppIcon;
  /**
   * The key into SPECIAL_TOOLS, which needs a component for each of these. It isn't always the id
   * of the command: colorText has the type 'colorMenu', and callout has 'calloutMenu'.
   */
  readonly type:
    | 'heading'
    | 'blockSelect'
    | 'codeBlock'
    | 'image'
    | 'audio'
    | 'embedWhiteboard'
    | 'embedTodo'
    | 'embedWidget'
    | 'wikiLink'
    | 'colorMenu'
    | 'calloutMenu'
    | 'clearFormat';
}

/** Hands the selected text to the assistant. */
export interface AiCommand extends CommandFace {
  /**
   * Required here, unlike in SpecialCommand.
   */
  readonly icon: AppIcon;
  /** The prompt goes in front of the text. */
  readonly aiAction: { readonly prompt: string } | { readonly isChat: true };
}

/**
 * The three kinds share no tag field. Code tells them apart by asking which field is there:
 * aiAction, type, or one of inline, block and insert. A new kind therefore needs a field that the
 * others lack, and a look at each place that asks, such as Tool and runTextCommand.
 */
export type EditorCommand = TextCommand | SpecialCommand | AiCommand;

/**
 * The empty string at the end gives the last row its line break. Dashes and bars matter beyond the
 * source: insertNode in applyFormatAction takes a marker with both "---" and "|" for a table and
 * inserts an empty one of three rows and three columns, so the texts of these cells don't appear
 * there.
 */
const TABLE = ['| 列1 | 列2 | 列3 |', '|-----|-----|-----|', '| 内容1 | 内容2 | 内容3 |', ''].join('\n');

/** Everything that formats a note or inserts something, in the order in which it is offered for choice. */
export const EDITOR_COMMANDS = {
  heading: { group: 'paragraph', label: '标题', type: 'heading' },

  bold: { group: 'inline', label: '粗体', icon: icons.BoldIcon, inline: ['**', '**', '粗体文本'] },
  italic: { group: 'inline', label: '斜体', icon: icons.ItalicIcon, inline: ['*', '*', '斜体文本'] },
  strike: { group: 'inline', label: '删除线', icon: icons.StrikeIcon, inline: ['~~', '~~', '删除线文本'] },
  inlineCode: { group: 'inline', label: '行内代码', icon: icons.InlineCodeIcon, inline: ['`', '`', '代码'] },
  highlight: { group: 'inline', label: '高亮', icon: icons.HighlightIcon, inline: ['==', '==', '高亮文本'] },

  bulletList: { group: 'list', label: '无序列表', icon: ListIcon, block: '- ' },
  orderedList: { group: 'list', label: '有序列表', icon: icons.OrderedListIcon, block: '1. ' },
  taskList: { group: 'list', label: '任务列表', icon: ZezarTodoIcon, block: '- [ ] ' },
  quote: { group: 'list', label: '引用', icon: icons.QuoteIcon, block: '> ' },
  blockSelect: { group: 'list', label: '块多选', icon: icons.BlockSelectIcon, type: 'blockSelect' },

  link: { group: 'insert', label: '链接', icon: icons.LinkIcon, inline: ['[', '](url)', '链接文本'] },
  inlineMath: {
    group: 'insert',
    label: '行内公式 $…$',
    icon: icons.InlineMathIcon,
    inline: ['$', '$', 'E = mc^2'],
  },
  blockMath: {
    group: 'insert',
    label: '独立公式 $$…$$',
    icon: icons.BlockMathIcon,
    inline: ['\n$$\n', '\n$$\n', String.raw`\frac{a}{b}`],
  },
  table: { group: 'insert', label: '表格', icon: icons.TableIcon, insert: TABLE },
  codeBlock: { group: 'insert', label: '代码块', type: 'codeBlock' },
  // Right below a text, the dashes would make a heading of it.
  divider: { group: 'insert', label: '分割线', icon: icons.DividerIcon, insert: '\n\n---\n' },
  image: { group: 'insert', label: '图片', type: 'image' },
  audio: { group: 'insert', label: '录音', type: 'audio' },
  embedWhiteboard: {
    group: 'insert',
    label: '嵌入画布',
    icon: ZezarWhiteboardIcon,
    type: 'embedWhiteboard',
  },
  embedTodo: { group: 'insert', label: '引用待办', icon: icons.TodoReferenceIcon, type: 'embedTodo' },
  embedWidget: { group: 'insert', label: '插入组件', icon: WidgetIcon, type: 'embedWidget' },

  wikiLink: { group: 'ext', label: '双链 [[…]]', icon: icons.WikiLinkIcon, type: 'wikiLink' },
  colorText: { group: 'ext', label: '彩色文本', icon: icons.ColorTextIcon, type: 'colorMenu' },
  callout: { group: 'ext', label: '提示框', icon: icons.CalloutIcon, type: 'calloutMenu' },
  clearFormat: { group: 'ext', label: '清除格式', icon: icons.ClearFormatIcon, type: 'clearFormat' },

  aiRewrite: {
    group: 'ai',
    label: 'AI 改写',
    icon: icons.RewriteIcon,
    aiAction: { prompt: '请改写以下文本，保持原意但使其更流畅自然：\n\n' },
  },
  aiSummarize: {
    group: 'ai',
    label: 'AI 摘要',
    icon: icons.SummarizeIcon,
    aiAction: { prompt: '请用简洁的语言总结以下文本的要点：\n\n' },
  },
  aiTranslate: {
    group: 'ai',
    label: 'AI 翻译',
    icon: icons.TranslateIcon,
    aiAction: { prompt: '请将以下文本翻译为英文（如果原文是英文则翻译为中文）：\n\n' },
  },
  aiContinue: {
    group: 'ai',
    label: 'AI 续写',
    icon: ZezarSparkleIcon,
    aiAction: { prompt: '请根据上下文自然地续写以下文本：\n\n' },
  },
  aiMeetingTodos: {
    group: 'ai',
    label: '提取会议待办',
    icon: icons.MeetingTodosIcon,
    aiAction: {
      prompt:
        '请从以下会议记录中提取所有待办事项，按责任人分类列出，格式为 Markdown 任务列表（- [ ] 事项 @责任人 截止日期）：\n\n',
    },
  },
  aiFollowupEmail: {
    group: 'ai',
    label: '会议跟进邮件',
    icon: icons.EmailIcon,
    aiAction: {
      prompt:
        '请根据以下会议记录生成一封专业的会议跟进邮件，包含会议要点、决议事项、待办跟进和下次会议安排：\n\n',
    },
  },
  aiChat: { group: 'ai', label: '自由提问', icon: icons.ChatIcon, aiAction: { isChat: true } },
} as const satisfies Record<string, EditorCommand>;

/**
 * A union of the literal keys. It stays that precise because the catalogue is checked with
 * satisfies; annotated as a Record of strings, its keys would be any string, and a misspelled id
 * would compile.
 */
export type EditorCommandId = keyof typeof EDITOR_COMMANDS;

/** For names from the settings, which may be those of another version. */
export function findCommand(id: string): EditorCommand | undefined {
  // Searches the catalogue's own entries instead of indexing it by the id. An id such as
  // "toString" would otherwise find a member that every object inherits. Where nothing matches,
  // the optional access hands on undefined, which callers have to expect: Tool draws nothing then,
  // and isTool says no.
  return Object.entries<EditorCommand>(EDITOR_COMMANDS).find(([name]) => name === id)?.[1];
}

/** The commands that the panel beside a selection offers unless the user chooses others. */
export const AI_TOOLBAR_ITEMS = [
  'aiRewrite',
  'aiSummarize',
  'aiTranslate',
  'aiContinue',
  'aiMeetingTodos',
  'aiFollowupEmail',
  'aiChat',
] as const satisfies readonly EditorCommandId[];
