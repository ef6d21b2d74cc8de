/*
 * Carries the pictures that a text names to and from the server. Both directions take their list
 * from extractImageReferences, skip what the receiving side already has, and hand the transfer to
 * persist, which repeats it. Failed transfers are gathered per picture, announced in one event and
 * thrown as one error at the end. Uploads go one after another, downloads in small groups.
 */
import { errorMessage } from '../../../../../common/errorMessage';
import type { Pass } from '../Pass';
import { fetchNamedFile, findFileToSend, hasLocalCopy, isOnServer, sendFile } from './files';
import { type AssetText, extractImageReferences } from './references';

const ATTEMPTS = 3;
const DOWNLOADS_AT_ONCE = 3;

/** A picture never changes under its name, so each is sent once. Fails only after all were tried. */
export async function uploadNoteImages(pass: Pass, text: AssetText): Promise<void> {
  const images = extractImageReferences(text.content, text.note_type, pass.log);
  if (images.length > 0) pass.log.info(`[Upload Images] 发现 ${images.length} 个图片引用`);
  const failed: string[] = [];
  let reason = '';
  for (const image of images) {
    // This stands outside the catch below, so a dead link ends the loop at once and reaches
    // uploadTodoAssets as a DeadLinkError, which is told apart there by its class.
    const file = await findFileToSend(pass, image, '图片', text);
    if (!file) continue;
    await uploadImage(pass, image, file).catch((error: unknown) => {
      failed.push(image);
      // Keeps the first message only, less its closing "。", since the error below adds one.
      reason ||= errorMessage(error).replace(/。$/, '');
    });
  }
  if (failed.length === 0) return;
  pass.events.emit('imageUploadFailed', { failed, total: images.length });
  pass.log.info(`[Upload Images] ${failed.length} 个图片上传失败`);
  // What hinders one usually hinders all.
  throw new Error(`${reason}。图片上传不完整：${failed.join(', ')}`);
}

export async function downloadNoteImages(pass: Pass, text: AssetText): Promise<void> {
  const images = extractImageReferences(text.content, text.note_type, pass.log);
  if (images.length > 0) pass.log.info(`[Download Images] 发现 ${images.length} 个图片引用`);
  const failed: string[] = [];
  for (let start = 0; start < images.length; start += DOWNLOADS_AT_ONCE) {
    const group = images.slice(start, start + DOWNLOADS_AT_ONCE);
    // A failure becomes false, so it cannot reject the whole group, and the answers keep the
    // group's order for the filter below. Seven pictures go as 3, 3 and 1.
    const arrived = await Promise.all(
      group.map((image) => downloadImage(pass, image, text).catch(() => false)),
    );
    failed.push(...group.filter((_, index) => !arrived[index]));
  }
  if (failed.length === 0) return;
  pass.events.emit('imageDownloadFailed', { failed, total: images.length });
  pass.log.info(`[Download Images] ${failed.length} 个图片下载失败`);
  throw new Error(`图片下载不完整：${failed.join(', ')}`);
}

async function uploadImage(pass: Pass, image: string, file: string): Promise<void> {
  const { log } = pass;
  // A check that itself fails counts as "not there", so the upload is tried anyway.
  if (await isOnServer(pass, image).catch(() => false)) {
    log.info(`[Upload Images] 图片已存在，跳过: ${image}`);
    return;
  }
  await persist(pass, '[Upload Images] 图片上传失败', image, async () => {
    await sendFile(pass, image, file);
    log.info(`[Upload Images] 图片上传成功: ${image}`);
    return true;
  });
}

async function downloadImage(pass: Pass, image: string, text: AssetText): Promise<boolean> {
  const { log } = pass;
  if (hasLocalCopy(pass, image)) {
    log.info(`[Download Images] 图片已存在，跳过: ${image}`);
    return true;
  }
  return persist(pass, '[Download Images] 图片下载失败', image, async (attempt) => {
    log.info(`[Download Images] 下载图片 (尝试 ${attempt}/${ATTEMPTS}): ${image}`);
    // False means that the download was empty and nothing was written; persist then tries again.
    const hasArrived = await fetchNamedFile(pass, image, text);
    if (hasArrived) log.info(`[Download Images] 图片下载成功: ${image}`);
    return hasArrived;
  });
}

/** Whether one of the attempts succeeded. Fails as the last one did. */
async function persist(
  pass: Pass,
  failure: string,
  image: string,
  work: (attempt: number) => Promise<boolean>,
) {
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    try {
      // A false answer goes straight to the next attempt, without a log line or a wait.
      if (await work(attempt)) return true;
    } catch (error) {
      pass.log.info(`${failure} (尝试 ${attempt}/${ATTEMPTS}): ${image}, ${errorMessage(error)}`);
      // Comes before the wait, so there is a pause of 1 s after the first error and 2 s after the
      // second, but none after the third.
      if (attempt === ATTEMPTS) throw error;
      await pass.wait(attempt * 1000);
    }
  }
  // Reached where the last attempt answered false instead of throwing.
  return false;
}
