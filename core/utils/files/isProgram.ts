import { createReadStream } from 'node:fs';
import { realpath, stat } from 'node:fs/promises';
import path from 'node:path';
import { readHead } from './readHead';

/** Folders that macOS runs, or takes orders from, when it is asked to open them. */
const FOLDERS = toSet('app workflow action pkg mpkg prefpane');
/** Files that every system can run, those of Windows through Wine. */
const FILES = toSet(
  'jar jnlp pyw pyc pyz pyzw exe com scr pif bat cmd cpl msi msp lnk url hlp vbs vbe jse wsf hta',
);
/** Source code is among them only where it is run; elsewhere, whoever keeps some expects an editor. */
const FILES_OF_SYSTEM: { readonly [Platform in NodeJS.Platform]?: ReadonlySet<string> } = {
  linux: toSet('desktop kdelnk appimage run'),
  win32: toSet(
    'ps1xml psc1 vb ws wsc wsh sct mst msc chm scf job gadget application appref-ms appinstaller msix appx ' +
      'settingcontent-ms appcontent-ms library-ms search-ms searchconnector-ms theme themepack deskthemepack ' +
      'diagcab rdp xll bash js pl ps1 py rb reg inf sh',
  ),
  darwin: toSet('command terminal tool pkg mpkg mobileconfig webloc fileloc inetloc py'),
};
/** Of Linux, macOS and of shortcuts that Wine follows. */
const MAGICS = '7f454c46 cafebabe feedface feedfacf cefaedfe cffaedfe 4c00000001140200'.split(' ');
/** Holds what a starter of Linux runs. KDE also reads names whose letters are escaped. */
const STARTER_GROUP = /^\[(?:(?:KDE )?Desktop (?:Entry|Action)|[^\]]*\\[sx])/;
/** KDE takes a file that begins so for a starter, whatever else stands before the group. */
const STARTER_SIGN = /^(?:# (?:KDE )?Config File|.{0,32}\[Desktop Entry\])/s;
const LINE_START = 200;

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
    if (platform !== 'darwin') return false;
    // It can be told to start a folder whatever its name.
    const isBundle = stat(path.join(file, 'Contents', 'MacOS')).then(Boolean, () => false);
    return extensions.some((extension) => FOLDERS.has(extension)) || isBundle;
  }
  const ofSystem = FILES_OF_SYSTEM[platform];
  if (extensions.some((extension) => FILES.has(extension) || ofSystem?.has(extension))) return true;
  if (!status?.isFile()) return false;
  const head = await readHead(file); // Empty where nobody else can open it either.
  if (startsLikeProgram(head, (status.mode & 0o111) !== 0)) return true;
  // Themes are a kind of starter, but few of them run anything.
  const mayFollow = extensions.includes('.theme') || STARTER_SIGN.test(head.toString('latin1'));
  return platform === 'linux' && hasStarterGroup(file, mayFollow).catch(() => false);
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
  return (mayRun && text.startsWith('#!')) || (text.startsWith('MZ') && text.includes('\0'));
}

/** Comments may stand before it, and other lines where it may follow them. */
async function hasStarterGroup(file: string, mayFollow: boolean): Promise<boolean> {
  for await (const line of readLineStarts(file)) {
    if (STARTER_GROUP.test(line)) return true;
    if (line && !line.startsWith('#') && !mayFollow) return false;
  }
  return false;
}

/** A line may be as long as the file, like that of an empty disk. So it comes as soon as its start is there, and again. */
async function* readLineStarts(file: string): AsyncGenerator<string> {
  let line = '';
  const goOn = (part: string) => (line + part).replace(/^(?:\xef\xbb\xbf|\s)+/, '').slice(0, LINE_START);
  for await (const chunk of createReadStream(file, 'latin1')) {
    const [first = '', ...others] = String(chunk).split(/[\r\n]/);
    line = goOn(first);
    for (const other of others) {
      yield line;
      line = '';
      line = goOn(other);
    }
    if (line.length === LINE_START) yield line;
  }
  yield line;
}

function toSet(extensions: string): ReadonlySet<string> {
  return new Set(extensions.split(' ').map((extension) => `.${extension}`));
}
