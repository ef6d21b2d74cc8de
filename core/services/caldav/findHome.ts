import type { Home } from '../../utils/fetchAtHome';

/** Some providers keep each account's calendars on a host beside the one that everybody enters. */
export async function findHome(server: URL): Promise<Home> {
  const { getDomain } = await import('tldts');
  // Names that anybody can get below a common one, as for home servers, belong to different people.
  const ownerOf = (host: string) => getDomain(host, { allowPrivateDomains: true });
  const owner = ownerOf(server.hostname);
  return { server, isNeighbour: (host) => owner !== null && ownerOf(host) === owner };
}
