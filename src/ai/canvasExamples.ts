/**
 * A fixed list of ready requests about the canvas, each with a short label, a description and the
 * full prompt. Four of them draw something new, one tidies the layout and must keep content and
 * connections, and the last asks for an answer in words only. Every prompt speaks of the current
 * canvas, so it needs one to refer to.
 */
interface CanvasExample {
  readonly id: string;
  readonly label: string;
  readonly description: string;
  /** Put into the assistant's input, for the user to change and send. */
  readonly prompt: string;
}

/** What the assistant can do with a whiteboard. */
export const CANVAS_EXAMPLES: readonly CanvasExample[] = [
  {
    id: 'flowchart',
    label: '流程图',
    description: '把步骤和分支画清楚。',
    prompt: '在当前画布上画一张项目审批流程图：提交申请，负责人审核，通过后执行，不通过则修改后重新提交。',
  },
  {
    id: 'mindmap',
    label: '思维导图',
    description: '把零散想法整理成结构。',
    prompt: '在当前画布上画一张“如何读一本书”的思维导图，包含阅读准备、章节笔记、知识关联和实践应用。',
  },
  {
    id: 'architecture',
    label: '架构图',
    description: '梳理模块与连接关系。',
    prompt:
      '在当前画布上画一张笔记应用的架构图，包含桌面客户端、本地数据库、附件存储和 WebDAV 同步，并标出它们之间的连接关系。',
  },
  {
    id: 'text-to-diagram',
    label: '文字成图',
    description: '把一段描述变成图解。',
    prompt:
      '把这段描述画成当前画布上的图解：先设定目标，再采取行动，然后收集反馈、调整计划，形成持续改进的循环。',
  },
  {
    id: 'edit-diagram',
    label: '局部改图',
    description: '调整布局，保留其他内容。',
    prompt: '整理当前画布的布局，让它更整齐易读，保留现有的内容和连接关系。',
  },
  {
    id: 'read-diagram',
    label: '读图总结',
    description: '解释图中内容与关键结论。',
    prompt: '解释当前画布的结构、内容和关键结论。只用文字回答，不要修改画布。',
  },
];
