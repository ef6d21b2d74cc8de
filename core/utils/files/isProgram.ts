import { open, realpath, stat } from 'node:fs/promises';
import path from 'node:path';

/** Folders that macOS runs, or takes orders from, when it is asked to open them. Others can be called "example.com". */
const FOLDERS = toSet('app workflow action pkg mpkg prefpane');
/** The same for the files of some system. */
const FILES = toSet(
  // Linux, and what several systems run
  'desktop kdelnk theme appimage run jar jnlp pyw pyc pyz pyzw ' +
    // Windows
    'exe com scr pif bat cmd ps1xml psc1 vb vbs vbe jse ws wsf wsc wsh sct hta msi msp mst msc cpl ' +
    'lnk url chm hlp scf job gadget application appref-ms appinstaller msix appx settingcontent-ms ' +
    'appcontent-ms library-ms search-ms searchconnector-ms themepack deskthemepack diagcab rdp xll ' +
    // macOS
    'command terminal tool pkg mpkg mobileconfig webloc fileloc inetloc',
);
/** Texts that other systems open in an editor, as whoever keeps code expects. */
const SOURCES: { readonly [Platform in NodeJS.Platform]?: ReadonlySet<string> } = {
  win32: toSet('bash js pl ps1 py rb reg inf sh'),
  darwin: toSet('py'),
};
const HEAD_BYTES = 64 * 1024;
/** Of Linux, macOS and of shortcuts that Wine follows. */
const MAGICS = '7f454c46 cafebabe feedface feedfacf cefaedfe cffaedfe 4c00000001140200'.split(' ');

/**
 * Whether opening a file or folder can run it, judged by what it is and not by what somebody calls it. The right to
 * execute alone says nothing: on some disks every file has it.
 */
export async function isProgram(target: string, platform = process.platform): Promise<boolean> {
  const file = await realpath(target).catch(() => target);
  const status = await stat(file).catch(() => undefined);
  // Some systems go by the name of a link, others by that of its file.
  const extensions = [target, file].flatMap(findExtensions);
  if (status?.isDirectory()) {
    // macOS can be told to start a folder whatever its name.
    const isBundle = stat(path.join(file, 'Contents', 'MacOS')).then(Boolean, () => false);
    return extensions.some((extension) => FOLDERS.has(extension)) || isBundle;
  }
  if (extensions.some((extension) => FILES.has(extension) || SOURCES[platform]?.has(extension))) return true;
  return status?.isFile() === true && startsLikeProgram(await readHead(file), (status.mode & 0o111) !== 0);
}

/** Windows drops dots and blanks at the end, and takes what follows a colon for a part of the file. */
function findExtensions(file: string): string[] {
  const parts = path.basename(path.resolve(file)).split(':');
  return parts.map((name) => path.extname(name.replace(/[. ]+$/, '')).toLowerCase());
}

/** Linux looks into files whose name tells it nothing, and macOS runs them in a terminal. */
function startsLikeProgram(head: Buffer, mayRun: boolean): boolean {
  const hex = head.toString('hex', 0, 8);
  if (MAGICS.some((magic) => hex.startsWith(magic))) return true;
  const text = head.toString('latin1');
  if ((mayRun && text.startsWith('#!')) || (text.startsWith('MZ') && text.includes('\0'))) return true;
  // Comments may stand before the first line that counts, also more of them than were read.
  const [firstLine] = text.split(/[\r\n]+/).filter((line) => !/^(\xef\xbb\xbf)?\s*(#|$)/.test(line));
  if (firstLine === undefined) return head.length === HEAD_BYTES;
  return /^(\xef\xbb\xbf)?\s*\[(KDE )?Desktop (Entry|Action)/.test(firstLine);
}

/** Nothing of a file that can't be read: nobody else can open it either. */
async function readHead(file: string): Promise<Buffer> {
  const handle = await open(file).catch(() => undefined);
  try {
    const read = await handle?.read(Buffer.alloc(HEAD_BYTES), 0, HEAD_BYTES, 0);
    return read?.buffer.subarray(0, read.bytesRead) ?? Buffer.alloc(0);
  } finally {
    await handle?.close();
  }
}

function toSet(extensions: string): ReadonlySet<string> {
  return new Set(extensions.split(' ').map((extension) => `.${extension}`));
}
