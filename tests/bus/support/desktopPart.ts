import { type OwnObject, type Reply, SessionBus } from '../../../core/shell/thread/bus/SessionBus';

type Answer = (method: string, args: readonly unknown[]) => Reply | undefined;

/** Something that the desktop offers on the bus, played by a test. Closing the connection takes it away. */
export async function joinDesktop(name: string, ...objects: readonly OwnObject[]): Promise<SessionBus> {
  const bus = await SessionBus.connect();
  if (!bus) throw new Error('The bus is not running');
  for (const object of objects) bus.offer(object);
  await bus.ownName(name);
  return bus;
}

export function makeObject(path: string, face: string, answer: Answer): OwnObject {
  return { path, interface: face, getProperties: () => ({}), answer };
}
