import type { Failure } from '../../common/types/result';
import { errorMessage } from '../utils/errorMessage';

/** For handlers that answer what is thrown: a service that isn't there (yet) is a failure like any other. */
export function requireService<Service>(service: Service | undefined): Service {
  if (!service) throw new Error('服务尚未初始化，请稍后重试');
  return service;
}

export function toFailure(error: unknown): Failure {
  return { success: false, error: errorMessage(error) };
}
