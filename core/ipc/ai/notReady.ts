/** What pages get while the assistant's engines are starting. */
export const NOT_READY = { success: false, error: 'AI助手服务尚未初始化，请稍后重试' } as const;
