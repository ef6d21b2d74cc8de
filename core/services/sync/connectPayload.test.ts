/*
 * Checks that a built link can be read back and that malformed ones give null.
 */
import { expect, it } from 'vitest';
import { buildConnectLink, parseConnectLink } from './connectPayload';

const toLink = (payload: unknown) =>
  `zezar://connect?d=${Buffer.from(JSON.stringify(payload)).toString('base64url')}`;

it('reads the link that it builds', () => {
  const sync = { baseUrl: 'https://dav.example', rootPath: '/笔记/', username: 'me', password: '>>>???' };
  const { link } = buildConnectLink({ sync, ai: null, stt: null });
  // The parts given as null are absent, since JSON leaves out undefined fields.
  expect(parseConnectLink(` ${link}\n`)).toEqual({
    v: 1,
    s: { u: 'https://dav.example', r: '/笔记/', n: 'me', p: '>>>???' },
  });
});

// An empty `a` is enough for acceptance, so the rows that have one fail for the named reason
// alone.
it.each([
  ['another version', toLink({ v: 2, a: {} })],
  ['no password', toLink({ v: 1, s: { u: 'u', n: 'n' }, a: {} })],
  ['no part', toLink({ v: 1 })],
  ['something behind it', `${toLink({ v: 1, a: {} })}&x`],
  ['no JSON', 'zezar://connect?d=abc'],
])('refuses a link with %s', (_, link) => {
  expect(parseConnectLink(link)).toBeNull();
});
