/*
 * Runs the picture and recording channels through a test page against real files in the test
 * folder. Saving a picture answers with a relative path under `images/`, and the calls that find,
 * read and delete it take that path. Recordings are saved under `audio/`, and a separate channel
 * turns the various ways of naming one into an address that can be played. Refused input is
 * checked for its message, and for pictures also for what is logged.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure } from '../../../common/testAnswers';
import { ImageService } from '../../services/images/ImageService';
import type { ServiceTable } from '../../services/serviceTable';
import { useTestPages } from '../testPages';
import { registerMediaHandlers } from './mediaHandlers';

/**
 * The handlers receive this object itself and not the service in it, so a test can take the
 * service away after registration.
 */
const services: Pick<ServiceTable, 'imageService'> = {};
const pages = useTestPages(() => {
  services.imageService = new ImageService(path.join(pages.folder, 'images'));
  registerMediaHandlers(services);
});
const { ask } = pages;
/** Windows has no such names. */
const QUESTION_MARK = process.platform === 'win32' ? '' : '?';

/**
 * Not a real picture, which is enough because these channels go by names and content types. In
 * base64 the three bytes read `AQID`.
 */
const PICTURE = Uint8Array.of(1, 2, 3);
/**
 * Spread into a plain array, so that bytes are compared and not a Buffer with a Uint8Array.
 */
const read = (relativePath: string) => [...readFileSync(path.join(pages.folder, relativePath))];

function place(name: string, content: string | Uint8Array = PICTURE): string {
  const file = path.join(pages.folder, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, content);
  return file;
}

/**
 * Fails the test unless the answer is a success with a string, then narrows the unknown value to
 * that string.
 */
async function askForData(channel: RequestChannel, ...args: unknown[]): Promise<string> {
  const answer = await ask(channel, ...args);
  expect(answer).toMatchObject({ success: true, data: expect.any(String) });
  return String(answer && typeof answer === 'object' && 'data' in answer && answer.data);
}

describe('pictures', () => {
  it('are stored, found, read and deleted', async () => {
    // The extension comes from the name given and is lowercased: `图.PNG` ends in .png, and so does
    // a.TIFF when it is saved as b.png. The bytes are stored unchanged.
    const saved = [
      await askForData('image:save-from-buffer', PICTURE, '图.PNG'),
      await askForData('image:save-from-path', place('outside/a.TIFF'), 'b.png'),
    ];
    for (const relativePath of saved) {
      // Digits, an underscore and 32 hex digits: nothing of the original name remains but its
      // extension.
      expect(relativePath).toMatch(/^images\/\d+_[0-9a-f]{32}\.png$/);
      expect(read(relativePath)).toEqual([...PICTURE]);
    }
    const [picture = ''] = saved;
    const answer = (data: unknown) => ({ success: true, data });
    expect(await ask('image:get-path', `/${picture}`)).toEqual(answer(path.join(pages.folder, picture)));
    expect(await ask('image:get-base64', picture)).toEqual(answer('data:image/png;base64,AQID'));
    expect(await ask('image:delete', picture)).toEqual(answer(true));
    // Deleting a picture that is already gone is a success with `false`, whereas finding or
    // reading it is a failure.
    expect(await ask('image:delete', picture)).toEqual(answer(false));
    expect(await ask('image:get-path', picture)).toEqual(failure('图片文件不存在'));
    expect(await ask('image:get-base64', picture)).toEqual(failure('图片文件不存在'));
  });

  it('can be picked', async () => {
    // Two answers serve three calls, so the last one counts as cancelled. The picker refuses a
    // TIFF, although saving from a path accepted one above.
    pages.recording.dialogs.openAnswers.push([place('outside/照片.jpg')], [place('outside/b.tiff')]);
    expect(await ask('image:select-file')).toEqual({
      success: true,
      data: { imagePath: expect.stringMatching(/^images\/\d+_\w{32}\.jpg$/), fileName: '照片.jpg' },
    });
    expect(await ask('image:select-file')).toEqual(failure('不支持的图片格式'));
    expect(await ask('image:select-file')).toEqual(failure('用户取消选择'));
  });

  // The columns are the channel, its arguments, the message for the page and the prefix of the log
  // line. The page may get a general message while the log keeps the error itself.
  it.each<[RequestChannel, unknown[], string, string]>([
    ['image:save-from-path', ['/etc/passwd', 'a.png'], '不支持的图片格式', '从路径保存图片失败:'],
    ['image:save-from-office', ['file:///etc/passwd'], '图片文件不存在', '保存 Office 图片失败:'],
    ['image:save-from-path', ['/nowhere/a.png', 'a.png'], '保存图片失败', '从路径保存图片失败:'],
    ['image:save-from-buffer', [new Uint8Array(), 'a.png'], '保存图片失败', '保存图片失败:'],
    ['image:get-path', ['../zezar.db'], '图片文件不存在', '获取图片路径失败:'],
  ])('%s refuses %j', async (channel, args, error, log) => {
    // Makes `../zezar.db` a real file as seen from the images folder, so that its refusal cannot
    // be put down to absence.
    place('zezar.db');
    expect(await ask(channel, ...args)).toEqual(failure(error));
    expect(console.error).toHaveBeenCalledWith(log, expect.any(Error));
  });

  it('are fetched from the web, but neither from this computer nor from its network', async () => {
    // Stands in for the web: an address ending in `/moved` redirects to this computer, and others
    // return the picture.
    const fetched = vi
      .spyOn(globalThis, 'fetch')
      .mockImplementation(async (url) =>
        String(url).endsWith('/moved')
          ? new Response(null, { status: 302, headers: { location: 'http://127.0.0.1/' } })
          : new Response(PICTURE, { headers: { 'content-type': 'image/png' } }),
      );
    expect(await askForData('image:download', 'https://a.b/c')).toBe('data:image/png;base64,AQID');
    const refused = ['https://a.b/moved', 'http://localhost/', 'http://192.168.1.1/', 'http://[::1]/'];
    for (const address of refused) {
      expect(await ask('image:download', address)).toEqual(failure('网页指向本机或局域网地址，已拒绝访问'));
    }
    // One request for the picture and one for `/moved`. The redirect's target and the three local
    // addresses were refused before any request went out.
    expect(fetched).toHaveBeenCalledTimes(2);
  });

  // The first path exists but is a folder. Unlike a path leading out of the images folder, an
  // ordinary miss gets the same answer without a log entry.
  it.each(['images', 'images/none.png'])('finds no picture at %s, and logs nothing', async (file) => {
    expect(await ask('image:get-path', file)).toEqual(failure('图片文件不存在'));
    expect(console.error).not.toHaveBeenCalled();
  });

  it('need their service', async () => {
    services.imageService = undefined;
    expect(await ask('image:delete', 'images/a.png')).toEqual(failure('服务尚未初始化，请稍后重试'));
  });
});

describe('recordings', () => {
  // Just the last part of the name is kept, and two dots inside a name do no harm.
  it.each([
    ['rec.webm', 'rec.webm'],
    ['sub/rec.webm', 'rec.webm'],
    ['等..等.ogg', '等..等.ogg'],
  ])('%s is stored as %s', async (fileName, name) => {
    const answer = { success: true, data: `audio/${name}` };
    // The bytes arrive here as a plain array of numbers, which is accepted like a Uint8Array.
    expect(await ask('audio:save-from-buffer', [...PICTURE], fileName)).toEqual(answer);
    expect(read(`audio/${name}`)).toEqual([...PICTURE]);
  });

  // A leading `..` is refused even though `sub/` is merely cut off above, and a name ending in a
  // slash leaves nothing to store under.
  it.each([
    ['../rec.webm', '文件名不合法'],
    ['..', '文件名不合法'],
    ['sub/', '文件名不合法'],
    [7, 'fileName 必须是字符串'],
  ])('%s is refused as a name', async (fileName, error) => {
    expect(await ask('audio:save-from-buffer', PICTURE, fileName)).toEqual(failure(error));
  });

  // Sources are decoded, `./` is removed and `recordings/` is read as `audio/`, while web and data
  // addresses pass through untouched, even with a stray percent sign. In the answer `%`, `#` and
  // `?` are encoded again but spaces are not: `50% #.webm` becomes `50%25 %23.webm`.
  it.each([
    ['app://audio/a%20b.webm', 'app://audio/a b.webm'],
    ['/audio/./a b.webm', 'app://audio/a b.webm'],
    ['recordings/x.webm', 'app://audio/x.webm'],
    ['attachments/会议.m4a', 'app://attachments/会议.m4a'],
    // What a page is answered must lead to the same file when it asks for it.
    [
      `audio/50%25%20%23${encodeURIComponent(QUESTION_MARK)}.webm`,
      `app://audio/50%25 %23${encodeURIComponent(QUESTION_MARK)}.webm`,
    ],
    ['https://example.org/%', 'https://example.org/%'],
    ['DATA:audio/ogg;base64,AA==', 'DATA:audio/ogg;base64,AA=='],
  ])('%s can be played as %s', async (source, address) => {
    place('attachments/会议.m4a');
    // Local recordings must exist to be resolved, so the files are laid out under their decoded
    // names.
    for (const name of ['a b.webm', 'x.webm', `50% #${QUESTION_MARK}.webm`]) place(`audio/${name}`);
    expect(await ask('audio:resolve-source', source)).toEqual({ success: true, data: address });
  });

  // The encoded forms of `..` and the slash are refused like the plain ones, so the path has to be
  // judged after decoding. `%E4` alone is not valid UTF-8, and the decoder's own message is passed
  // on.
  it.each([
    ['audio/../images/x.png', '音频路径不合法'],
    ['app://audio/%2e%2e/images/x.png', '音频路径不合法'],
    ['audio/..%2Fimages/x.png', '音频路径不合法'],
    ['audio/gone.webm', '录音文件不存在'],
    ['audio/', '录音文件不存在'],
    ['audio/%E4.webm', 'URI malformed'],
    ['', '音频路径 不能为空'],
  ])('%s can not', async (source, error) => {
    // The picture exists, so the paths leading to it fail for leaving the audio folder. The
    // recording makes that folder exist, and `audio/` still counts as no recording.
    place('images/x.png');
    place('audio/a.webm');
    expect(await ask('audio:resolve-source', source)).toEqual(failure(error));
  });
});
