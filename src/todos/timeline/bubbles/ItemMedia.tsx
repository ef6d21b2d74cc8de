/*
 * Draws the media of an item, both in its bubble and in its details: recordings, pictures, links
 * and the preview of a whiteboard. Recordings and pictures arrive as references; their addresses
 * are read from the feed's shared media state, and a placeholder stands in until they are known.
 * The whiteboard preview starts its own search and then follows the same state for the outcome.
 * Links are opened by the app, not by the browser.
 */
import Box from '@mui/material/Box';
import { type MouseEvent, Suspense, useEffect } from 'react';
import { toPageAddress } from '../../../../common/addresses';
import { ZezarNoteIcon, ZezarTodoIcon, ZezarWhiteboardIcon } from '../../../icons/appIcons';
import { FileIcon } from '../../../icons/composerIcons';
import { openLink } from '../../../markdown/links/openLink';
import { LazyMarkdownPreview } from '../../../markdown/preview/LazyMarkdownPreview';
import { notifyError } from '../../../ui/notify/notify';
import { keepEvents } from '../../../utils/dom/keepEvents';
import { angleBracketUrl } from '../../../utils/links/linkTargets';
import { attempt } from '../actions/outcomes';
import { isBlankBoard } from '../model/summarizeWhiteboardContent';
import type { FileLink, ItemLink, NoteItem } from '../model/timelineItem';
import { useBubbleHost, useFeedMedia } from './BubbleHost';

export function Recordings({ references }: { readonly references: readonly string[] }) {
  return withKeys(references, String).map(([key, reference]) => (
    <Recording key={key} reference={reference} />
  ));
}

export function Pictures({ references }: { readonly references: readonly string[] }) {
  // An empty box would still take a gap in the grid of the item.
  if (references.length === 0) return null;
  return (
    <Box {...keepEvents} className="item-pictures">
      {withKeys(references, String).map(([key, reference]) => (
        <Picture key={key} reference={reference} />
      ))}
    </Box>
  );
}

export function LinkChips({ links }: { readonly links: readonly (FileLink | ItemLink)[] }) {
  if (links.length === 0) return null;
  return (
    <Box {...keepEvents} className="item-links">
      {withKeys(links, ({ url }) => url).map(([key, link]) => {
        // Only an `ItemLink` has a `kind`; a plain file gets the file icon.
        const Icon = 'kind' in link ? iconOfKind(link.kind) : FileIcon;
        return (
          <a
            key={key}
            className="item-link"
            href={link.url}
            draggable={false}
            onClick={(event) => follow(event, link)}
          >
            <Icon />
            <span>{link.label}</span>
          </a>
        );
      })}
    </Box>
  );
}

/** Nothing when the whiteboard has no picture. */
export function DrawingPreview({ item }: { readonly item: NoteItem }) {
  const url = isBlankBoard(item) ? '' : item.whiteboardPreviewUrl;
  const { media } = useBubbleHost();
  // These hooks stand before the early return, because React needs the same hooks in each render.
  const hasFailed = useFeedMedia(({ failedPreviews }) => failedPreviews.has(url));
  const isFound = useFeedMedia(({ foundPreviews }) => foundPreviews.has(url));
  useEffect(() => {
    // The outcome is not taken from the promise but from the two sets above.
    if (url) void media.findPreview(url);
  }, [media, url]);
  // A preview that is still being looked for gets an empty block of the same class, which in a
  // bubble already has its final height of 164px. An image that fails to load is marked as failed
  // and disappears here with its caption.
  if (!url || hasFailed) return null;
  return (
    <div>
      {isFound ? (
        <img
          className="item-drawing"
          src={toPageAddress(url)}
          alt="画布缩略预览"
          draggable={false}
          onError={() => media.markPreviewFailed(url)}
        />
      ) : (
        <span className="item-drawing" />
      )}
      <span className="item-caption">画布预览</span>
    </div>
  );
}

export function iconOfKind(kind: string) {
  if (kind === 'whiteboard') return ZezarWhiteboardIcon;
  return kind.startsWith('todo') ? ZezarTodoIcon : ZezarNoteIcon;
}

function Recording({ reference }: { readonly reference: string }) {
  // Three states: undefined means not known yet, an empty entry means the file is missing, and an
  // address brings the player.
  const url = useFeedMedia(({ audioUrls }) => audioUrls.get(reference));
  const notice = <span className="item-caption">{url === '' ? '录音文件缺失' : '录音加载中...'}</span>;
  // Returned without the box, which would keep the height of a player that never comes.
  if (url === '') return notice;
  return (
    <Box {...keepEvents} className="item-recording">
      <Suspense fallback={notice}>
        {url ? (
          <LazyMarkdownPreview
            content={`![录音](${angleBracketUrl(url)})`}
            showAudioTranscription={false}
            sx={playerSx}
          />
        ) : (
          notice
        )}
      </Suspense>
    </Box>
  );
}

/** Its tile is there before its address is known, so nothing moves when it comes. */
function Picture({ reference }: { readonly reference: string }) {
  const { layers } = useBubbleHost();
  const url = useFeedMedia(({ imageUrls }) => imageUrls.get(reference));
  if (!url) return <span className="item-picture" />;
  return (
    <button type="button" className="item-picture" onClick={() => layers.set({ lightboxUrl: url })}>
      <img src={url} alt="时间轴图片预览" loading="lazy" draggable={false} />
    </button>
  );
}

async function follow(event: MouseEvent, { url }: FileLink): Promise<void> {
  // Has to happen before the first `await`; afterwards the browser would already have followed the
  // link.
  event.preventDefault();
  const isOpened = await attempt('打开失败', () => openLink(url));
  // Only an exact `false` counts as not found. An undefined result brings no message here.
  if (isOpened === false) notifyError('找不到链接指向的内容，可能已经被删除');
}

/** A note may hold the same file twice. */
function withKeys<Entry>(entries: readonly Entry[], name: (entry: Entry) => string) {
  // Two entries named `a.png` get the keys `0 a.png` and `1 a.png`, where the name alone would
  // repeat. An entry that changes its position is mounted anew.
  return entries.map((entry, at) => [`${at} ${name(entry)}`, entry] as const);
}

/**
 * Fits the preview tightly around the player. `&&` repeats the class name, so that the margin rule
 * outweighs rules with a single class.
 */
const playerSx = {
  height: 'auto',
  padding: 0,
  overflow: 'visible',
  scrollbarGutter: 'auto',
  '&& p, && .markdown-audio': { margin: 0 },
} as const;
