/** What the user reads in place of a reply without words. */
export function describeEmptyReply(hasReasoned: boolean): string {
  return hasReasoned
    ? '模型仅返回推理过程，未返回正文，请检查模型输出额度或更换模型'
    : '模型返回空正文，请检查 AI 服务配置后重试';
}
