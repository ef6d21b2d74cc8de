import { errorMessage } from '../../common/errorMessage';
import type { Failure, ResultEnvelope } from '../../common/types/result';

/** For handlers that answer what is thrown: a service that isn't there (yet) is a failure like any other. */
export function requireService<Service>(service: Service | undefined): Service {
  if (!service) throw new Error('服务尚未初始化，请稍后重试');
  return service;
}

export function toFailure(error: unknown): Failure {
  return { success: false, error: errorMessage(error) };
}

/** Answers what the work gives, or what it throws. */
export async function toEnvelope<Data>(work: () => Data | Promise<Data>): Promise<ResultEnvelope<Data>> {
  try {
    return { success: true, data: await work() };
  } catch (error) {
    return toFailure(error);
  }
}
