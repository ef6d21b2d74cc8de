import { requireBridge } from '../bridge';

const DIRECT = /^(data:image\/|https?:\/\/|file:\/\/)/;
const MANAGED =
  /^images\/(whiteboard\/|whiteboard-preview\/)?[^/\\]+\.(png|jpe?g|jfif|gif|webp|svg|bmp|avif|ico)$/i;
const UNSAFE = /\.\.|[<>*:"|?\\]/;

const PLACEHOLDER = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="150">' +
    '<rect width="100%" height="100%" fill="#f0f0f0"/>' +
    '<text x="50%" y="50%" text-anchor="middle" dominant-baseline="middle" font-family="Arial" font-size="14" fill="#999">图片加载失败</text>' +
    '</svg>',
)}`;

/** Finds the address under which a note's picture can be shown, and fetches the picture from the sync folder first if need be. */
export class ImageResolver {
  /** Placeholders never stand here, so that a picture which arrives later is found. */
  private readonly cache = new Map<string, string>();
  private readonly pendingRequests = new Map<string, Promise<string>>();

  /** Whatever can't be had becomes a placeholder picture; without a source there is no address. */
  async resolve(src: string | null | undefined): Promise<string | null> {
    if (!src) return null;
    if (DIRECT.test(src)) return src;
    return src.startsWith('app://') ? this.resolveAppProtocol(src) : this.resolveLocalPath(src);
  }

  /** What `resolve` would answer, where that is known already. */
  findResolved(src: string): string | undefined {
    if (DIRECT.test(src)) return src;
    return this.cache.get(normalizeManagedImagePath(src.replace(/^app:\/\//, '')) ?? '');
  }

  resolveAppProtocol(url: string): Promise<string> {
    return this.resolveLocalPath(url.replace(/^app:\/\//, ''));
  }

  async resolveLocalPath(path: string): Promise<string> {
    const managed = normalizeManagedImagePath(path);
    if (!managed) return PLACEHOLDER;
    return this.cache.get(managed) ?? this.pendingRequests.get(managed) ?? this.lookUp(managed);
  }

  getPlaceholderImage(): string {
    return PLACEHOLDER;
  }

  isPlaceholderImage(value: unknown): boolean {
    return typeof value === 'string' && value.startsWith('data:image/svg+xml');
  }

  private lookUp(path: string): Promise<string> {
    const request = this.fetchImage(path)
      .then((address) => {
        if (address !== PLACEHOLDER) this.cache.set(path, address);
        return address;
      })
      .finally(() => this.pendingRequests.delete(path));
    this.pendingRequests.set(path, request);
    return request;
  }

  private async fetchImage(path: string): Promise<string> {
    const { images, sync } = requireBridge();
    try {
      const answer = await images.getPath(path);
      if (answer.success && answer.data) return `app://${path}`;
    } catch (error) {
      console.warn(`[ImageResolver] 获取本地图片路径失败 (${path}):`, error);
    }
    try {
      const answer = await sync.downloadImage(path);
      if (answer.success) return `app://${path}`;
    } catch (error) {
      console.warn(`[ImageResolver] 云端下载图片失败 (${path}):`, error);
    }
    console.error('[ImageResolver] 图片加载完全失败:', path);
    return PLACEHOLDER;
  }
}

/** The path under which the core keeps the picture, or null for what lies outside its picture folders. */
export function normalizeManagedImagePath(path: unknown): string | null {
  if (typeof path !== 'string') return null;
  const relative = path
    .trim()
    .replace(/\?.*$/s, '')
    .replace(/^\.?\/+/, '');
  if (UNSAFE.test(relative)) return null;
  const managed = relative.startsWith('images/') ? relative : `images/${relative}`;
  return MANAGED.test(managed) ? managed : null;
}

let shared: ImageResolver | undefined;

/** The page's one resolver, so that everybody shares what it has found. */
export function getImageResolver(): ImageResolver {
  shared ??= new ImageResolver();
  return shared;
}
