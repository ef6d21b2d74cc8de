/*
 * Turns an address, or content already taken from a page, into a note. Both ways in lead through
 * one gate, which lets clips with the same key run in turn, looks for an earlier note and only
 * then has the clip completed and saved. Saving checks the text, copies pictures, creates the note
 * and starts the follow-up work. AI work goes on after the result has been returned and reaches
 * others by broadcast.
 */
import { startOfText } from '../../../common/cutText';
import { errorMessage } from '../../../common/errorMessage';
import { fieldsOf } from '../../../common/isRecord';
import { Turns } from '../../../common/Turns';
import type { NoteRecord } from '../../../common/types/notes/note';
import type {
  ClipKind,
  ClipResult,
  ClipSource,
  DuplicateClip,
  SavedClip,
} from '../../../common/types/plugins/clip';
import { resolvePicture } from '../htmlToMarkdown/webTarget';
import { buildContent } from './buildContent';
import { ClipError, checkLength } from './ClipError';
import { ClipImages } from './ClipImages';
import { enrichWithAI } from './enrichWithAI';
import { fetchText } from './fetchText';
import { normalizeUrl } from './normalizeUrl';
import { PageThreads } from './page/PageThreads';
import { type Clip, mergeTags, readClip, readOptions, type SaveOptions } from './readClip';
import type { ClipDependencies } from './types';

/**
 * Cut only after runs of white space have become single spaces, so they don't use up the length.
 */
const LONGEST_TITLE = 200;

/** Turns web pages into notes. A clip that fails throws a `ClipError` and leaves no note. */
export class ClipService {
  private readonly images: ClipImages;
  /** By the key of their page. */
  private readonly clips = new Turns();

  constructor(
    private readonly dependencies: ClipDependencies,
    private readonly threads = new PageThreads(),
  ) {
    this.images = new ClipImages(dependencies.imageService);
  }

  /** Fetches the page itself. The address is checked as it is given, and stored as it is after the redirects. */
  async clipUrl(url: unknown, sentOptions?: unknown): Promise<ClipResult> {
    const { kind, target } = fieldsOf(sentOptions);
    // Any kind but 'bookmark' becomes 'article', so a 'selection' sent here can't get round the
    // search for duplicates.
    const asked = readClip({ url, target, kind: kind === 'bookmark' ? kind : 'article' });
    return this.unlessDuplicate(asked, sentOptions, async () => {
      const job = asked.kind === 'bookmark' ? 'bookmark' : 'article';
      // The worker pool receives the promise, not the page, so a thread can be asked for while the
      // page is still loading.
      const page = fetchText(asked.url).then(({ html, finalUrl: url }) => ({ job, html, url }) as const);
      // The address comes last because it must win over the one that was asked for.
      return { ...asked, ...(await this.threads.run(page)), url: (await page).url };
    });
  }

  /** Saves what somebody else has taken from the page, as Markdown or HTML. */
  async saveClip(sent: unknown, sentOptions?: unknown): Promise<ClipResult> {
    const clip = readClip(sent);
    return this.unlessDuplicate(clip, sentOptions, async () => {
      const { kind, markdown, html, url } = clip;
      // Only HTML without Markdown needs a worker. A clip with neither passes through here and is
      // refused in `save`, unless it is a bookmark.
      if (kind === 'bookmark' || markdown || !html) return clip;
      return { ...clip, ...(await this.threads.run({ job: 'fragment', html, url })) };
    });
  }

  findByUrl(urlKey: string, kind?: ClipKind) {
    return this.dependencies.noteService.noteDAO.findByClipKey(urlKey, kind);
  }

  stop(): void {
    this.threads.stop();
  }

  /** Clips of one page run one after the other, so that the second finds the note of the first. */
  private async unlessDuplicate({ url, kind }: Clip, sentOptions: unknown, complete: () => Promise<Clip>) {
    const key = normalizeUrl(url);
    const options = readOptions(sentOptions, this.dependencies.getDefaults?.());
    const mayRepeat = options.allowDuplicate || kind === 'selection';
    // The search has to happen inside the turn: before it, two simultaneous clips would both find
    // nothing. `complete` runs only when there is no duplicate, which saves the fetch and the
    // conversion.
    return this.clips.take<ClipResult>(
      key,
      async () => (mayRepeat ? null : this.findDuplicate(key, kind)) ?? this.save(await complete(), options),
    );
  }

  private findDuplicate(urlKey: string, kind: ClipKind): DuplicateClip | null {
    const note = this.findByUrl(urlKey, kind);
    return note && { duplicate: true, noteId: note.id, syncId: note.sync_id, title: note.title };
  }

  private async save(clip: Clip, options: SaveOptions): Promise<SavedClip> {
    const { kind, url, siteName: site, byline } = clip;
    // Worked out again, since clipUrl may have replaced the address: a clip of /moved that was
    // redirected to /page is stored under /page.
    const urlKey = normalizeUrl(url);
    if (kind !== 'bookmark' && !clip.markdown.trim()) throw new ClipError('NO_CONTENT', '剪藏内容为空');
    // Comes before the pictures, so that a text that is too long leaves no files behind.
    checkLength(clip.markdown);

    // A bookmark's only picture is its cover, which isn't counted. Other clips go through
    // storeImages even when downloads are off, because pictures within the text are stored
    // regardless.
    const { markdown, ...images } =
      kind === 'bookmark'
        ? { markdown: clip.markdown, localized: 0, total: 0 }
        : await this.images.storeImages(clip.markdown, url, options.localizeImages);
    const cover = kind === 'bookmark' ? await this.takeCover(clip, options) : '';
    // Manuals part "Chapter 3" by a space that no keyboard has; search and "[[" would never find it.
    const title = startOfText(clip.title.replace(/\s+/g, ' ').trim(), LONGEST_TITLE) || urlKey;
    const tags = mergeTags(clip.replacesDefaultTags ? [] : options.defaultTags, clip.tags);
    // Taken once, so that the note's text and its meta give the same moment.
    const clippedAt = Date.now();
    const source: ClipSource = {
      type: 'clip',
      kind,
      url,
      urlKey,
      site,
      byline,
      via: options.source,
      clippedAt,
    };
    const answer = await this.dependencies.noteService.createNote({
      title,
      content: await buildContent({ ...clip, title, markdown, cover }, clippedAt),
      tags,
      note_type: 'markdown',
      meta: { source },
    });
    // A refusal comes back as a value and becomes a ClipError here. Success without a note counts
    // as failure too, with the general message.
    const note = answer.success ? answer.data : undefined;
    if (!note) throw new ClipError('SAVE_FAILED', (!answer.success && answer.error) || '保存笔记失败');
    this.followUp(note, url, options);
    return { noteId: note.id, syncId: note.sync_id, title: note.title, tags, images };
  }

  private async takeCover({ cover, url }: Clip, { localizeImages }: SaveOptions): Promise<string> {
    // Nothing to fetch: there is no cover, or it is already a stored file.
    if (cover === '' || cover.startsWith('images/')) return cover;
    const address = resolvePicture(cover, url) ?? '';
    if (!localizeImages || !/^https?:/.test(address)) return address;
    // A failed download answers null, and the note keeps the web address. An empty string means
    // that the address led to the local network; `??` lets it through, so the cover is left out,
    // where `||` would bring the address back.
    return (await this.images.downloadImage(address, url)) ?? address;
  }

  /** The note is saved: nothing here fails the clip. */
  private followUp(note: NoteRecord, url: string, options: SaveOptions): void {
    const { broadcast, todoService } = this.dependencies;
    broadcast?.('clipper:clipped', { note, via: options.source });
    try {
      if (options.createTodo && todoService) {
        todoService.createTodo({ content: `阅读：${note.title}`, description: url });
        broadcast?.('todo:changed', { source: 'clipper' });
      }
    } catch (error) {
      console.warn('[Clip] 创建阅读待办失败:', errorMessage(error));
    }
    if (!options.aiSummary && !options.aiTags) return;
    // Not awaited: the caller gets its result without waiting for the model. The catch keeps a
    // failure from becoming an unhandled rejection.
    enrichWithAI(note.id, { summary: options.aiSummary, tags: options.aiTags }, this.dependencies).catch(
      (error) => console.warn('[Clip] AI 处理失败:', errorMessage(error)),
    );
  }
}
