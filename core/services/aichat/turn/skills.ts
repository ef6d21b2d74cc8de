import type { AiConfig } from '../../../../common/types/ai/ai';
import { toolCallsOf } from '../../llm/messages';
import type { AgentMessage } from '../../llm/types';
import type { ChatRequest } from '../agent/types';
import type { OptionalServices } from '../engine';
import { refusal } from '../execution/answers';
import type { ExecutionOptions, ToolExecution } from '../execution/ToolExecution';
import { createSkillSession, type SkillSession } from '../skills/skillSession';

const NOT_OPEN = '工具尚未开放或已禁用。请先用 read_skill 加载对应技能，不要猜测调用。';

/** The skills of one turn. Those that the conversation has read before are open at once, for a follow-up question. */
export function openSkills(
  transcript: readonly AgentMessage[],
  disabledTools: readonly string[],
  config: AiConfig,
  { mem0Service }: OptionalServices,
): SkillSession {
  const skills = createSkillSession({
    disabledTools,
    webSearchEnabled: config.webSearchEnabled && Boolean(config.webSearchApiKey),
    memoryEnabled: mem0Service?.isAvailable() ?? false,
  });
  for (const call of transcript.flatMap(toolCallsOf)) {
    if (call.name === 'read_skill') skills.preload(call.arguments?.skill);
  }
  return skills;
}

/** Every call of the model passes here, also that of a tool it was never offered. */
export function createToolGate(
  skills: SkillSession,
  tools: ToolExecution,
  options: ExecutionOptions,
): ChatRequest['executeTool'] {
  return (name, args, runtime) => {
    if (!skills.canExecute(name)) return JSON.stringify(refusal(NOT_OPEN));
    if (name === 'read_skill') return JSON.stringify(skills.read(args.skill));
    return tools.execute(name, args, { ...options, ...runtime });
  };
}
