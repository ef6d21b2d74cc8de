/*
 * Checks which address a picture's source leads to, which sources are turned down before any
 * request, and that finds are shared while failures are not kept. Each test starts a fake core and
 * makes its own resolver, so no cache carries over.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../fakeCore';
import { ImageResolver } from './ImageResolver';

afterEach(() => vi.unstubAllGlobals());

const found = () => ({ success: true, data: '/data/x.png' }) as const;
const missing = () => ({ success: false, error: '图片文件不存在' }) as const;

// The core's own `/data/x.png` never comes back, since the address is built from the normalized
// path: `a.png` gains its folder, and `?t=1` is dropped.
it.each([
  ['images/a.png', 'app://images/a.png'],
  ['a.png', 'app://images/a.png'],
  ['images/pasted.avif', 'app://images/pasted.avif'],
  ['./images/whiteboard/x.PNG', 'app://images/whiteboard/x.PNG'],
  ['app://images/a.png?t=1', 'app://images/a.png'],
  ['https://example.com/a.png', 'https://example.com/a.png'],
  ['', null],
])('shows "%s" under %s', async (src, address) => {
  startFakeCore({ 'image:get-path': found });
  expect(await new ImageResolver().resolve(src)).toBe(address);
});

it.each(['images/../x.png', 'images/sub/x.png', 'images/a.txt', 'attachments/a.png', 'C:/x.png'])(
  'never asks for "%s"',
  async (src) => {
    const core = startFakeCore({ 'image:get-path': found });
    const resolver = new ImageResolver();
    expect(resolver.isPlaceholderImage(await resolver.resolve(src))).toBe(true);
    expect(core.requests).toEqual([]);
  },
);

it('looks a picture up once for everybody, and remembers it', async () => {
  const core = startFakeCore({ 'image:get-path': found });
  const resolver = new ImageResolver();
  // Both spellings become `images/a.png`. The second call joins the pending request of the first,
  // and the later one reads the cache.
  await Promise.all([resolver.resolve('a.png'), resolver.resolve('images/a.png')]);
  await resolver.resolve('app://images/a.png');
  expect(core.requests).toHaveLength(1);
});

it('finds a picture that arrives after it was missing', async () => {
  let isSynced = false;
  startFakeCore({
    'image:get-path': missing,
    'sync:download-image': () =>
      isSynced ? { success: true, localPath: '/data/a.png' } : { success: false, error: '未连接' },
  });
  const resolver = new ImageResolver();
  expect(resolver.isPlaceholderImage(await resolver.resolve('a.png'))).toBe(true);
  // The first attempt ended in a placeholder, which isn't cached, so the second asks again.
  isSynced = true;
  expect(await resolver.resolve('a.png')).toBe('app://images/a.png');
});
