/**
 * Holds the wording of the source dialog, for Mermaid and SVG code and, within each, for creating
 * and editing. The interface names what the dialog needs, and the texts that both cases of a
 * language share are spread into their entries.
 */
export interface SourceDialogTexts {
  readonly title: string;
  readonly description: string;
  readonly placeholder: string;
  readonly submitLabel: string;
  /**
   * Takes the place of submitLabel on the button while a submit runs.
   */
  readonly busyLabel: string;
  readonly whenBlank: string;
  /** For a failure without a message. */
  readonly failure: string;
  /**
   * Goes to the console ahead of the error, not to the user.
   */
  readonly logLine: string;
}

/**
 * Mermaid shares its failure text, whereas the SVG entries each bring their own.
 */
const MERMAID = { whenBlank: '请输入 Mermaid DSL', failure: 'Mermaid 解析失败，请检查 DSL 语法' };
const SVG = {
  whenBlank: '请输入 SVG 源码',
  placeholder: '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1200 800">\n\n</svg>',
};

/**
 * The satisfies clause reports an entry that lacks a text, and still keeps the exact keys, so that
 * a lookup such as svg.edit is known to exist.
 */
export const SOURCE_DIALOG_TEXTS = {
  mermaid: {
    create: {
      ...MERMAID,
      title: 'Mermaid 代码成图',
      description:
        '输入 Mermaid DSL，将在画布视口中心生成图形。flowchart / sequence / class / state / er 可拆图元编辑，其余类型以图片快照插入。',
      placeholder: '示例：\nflowchart TD\n  A[开始] --> B{条件}\n  B -->|是| C[执行]\n  B -->|否| D[结束]',
      submitLabel: '生成到画布',
      busyLabel: '生成中...',
      logLine: '[WhiteboardEditor] Mermaid 成图失败:',
    },
    edit: {
      ...MERMAID,
      title: '编辑 Mermaid DSL',
      description: '当前图片是官方 Mermaid 图片快照。修改 DSL 后会原位重画并替换旧图。',
      placeholder: '请输入 Mermaid DSL',
      submitLabel: '重画替换',
      busyLabel: '重画中...',
      logLine: '[WhiteboardEditor] Mermaid DSL 重画失败:',
    },
  },
  svg: {
    create: {
      ...SVG,
      title: 'SVG 代码成图',
      description:
        '粘贴完整 SVG 源码。系统会移除脚本、外链、动画等不安全内容，并以可无损缩放的图片元素插入视口中心。',
      submitLabel: '插入到画布',
      busyLabel: '插入中...',
      failure: 'SVG 生成失败，请检查源码',
      logLine: '[WhiteboardEditor] SVG 成图失败:',
    },
    edit: {
      ...SVG,
      title: '编辑 SVG 源码',
      description: '保存后会在原位置替换图形，并保留当前元素的大小、旋转和层级关系。',
      submitLabel: '保存并替换',
      busyLabel: '替换中...',
      failure: 'SVG 重画失败，请检查源码',
      logLine: '[WhiteboardEditor] SVG 原位重画失败:',
    },
  },
} as const satisfies Record<string, Record<string, SourceDialogTexts>>;
