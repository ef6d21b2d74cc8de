import type { ToolSession } from '../agent/types';
import { TOOLS } from '../tools/schema';
import { isSkillId, READ_SKILL, SKILLS, type SkillId } from './skillTable';
import { readSkillDocs } from './skillTexts';

interface SkillOptions {
  readonly disabledTools?: readonly string[];
  readonly webSearchEnabled?: boolean;
  readonly memoryEnabled?: boolean;
}

export interface SkillSession extends ToolSession {
  /** Opens a skill that the conversation has read before. What is no usable skill is passed over. */
  preload(id: unknown): void;
  /** Answers a call of `read_skill`. Throws when a text can't be read. */
  read(id: unknown): SkillAnswer;
}

type SkillAnswer =
  | { readonly success: false; readonly error: string }
  | {
      readonly success: true;
      readonly skill: SkillId;
      readonly title: string;
      readonly instructions: string;
      readonly tools: readonly string[];
      readonly note: string;
    };

/** Which tools one turn may use. A tool runs only once the model has been offered it, and so has seen its rules. */
export function createSkillSession(options: SkillOptions = {}): SkillSession {
  const disabled = listDisabled(options);
  const loaded = new Set<SkillId>();
  let exposed = new Set([READ_SKILL.function.name]);
  const availableTools = (id: SkillId): string[] => SKILLS[id].tools.filter((name) => !disabled.has(name));

  return {
    getTools() {
      const open = new Set([...loaded].flatMap(availableTools));
      const tools = [READ_SKILL, ...TOOLS.filter((tool) => open.has(tool.function.name))];
      exposed = new Set(tools.map((tool) => tool.function.name));
      return tools;
    },

    canExecute: (name) => exposed.has(name) && !disabled.has(name),

    preload(id) {
      if (isSkillId(id) && availableTools(id).length > 0) loaded.add(id);
    },

    read(id) {
      if (!isSkillId(id)) return { success: false, error: '未知技能，请从能力目录选择' };
      const tools = availableTools(id);
      if (tools.length === 0)
        return { success: false, error: '此技能当前未启用，请告知用户需要先配置对应功能' };
      loaded.add(id);
      const note = '这些工具已开放，可在下一轮调用。其他技能仍需按需加载。';
      return {
        success: true,
        skill: id,
        title: SKILLS[id].title,
        instructions: readSkillDocs(id),
        tools,
        note,
      };
    },
  };
}

function listDisabled({
  disabledTools = [],
  webSearchEnabled = false,
  memoryEnabled = true,
}: SkillOptions): ReadonlySet<string> {
  return new Set([
    ...disabledTools,
    ...(webSearchEnabled ? [] : SKILLS.web.tools),
    ...(memoryEnabled ? [] : SKILLS.memory.tools),
  ]);
}
