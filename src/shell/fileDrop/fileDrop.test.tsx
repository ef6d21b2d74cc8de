/*
 * Tests the way from files to notes against a fake core that answers for file types, conversion
 * and saving. The first test calls the import directly with a mixed batch, the second drops files
 * on the rendered handler, and the third checks who receives a drop in different places of the
 * page. The core starts anew before each test.
 */
import { fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { refreshNoteFileExtensions } from './acceptedFiles';
import { importFilesAsNotes } from './importFilesAsNotes';
import { NoteFileDropHandler } from './NoteFileDropHandler';
import { MAX_NOTE_FILE_BYTES } from './readNoteFile';
import { watchFileDrops } from './watchFileDrops';

let core: ReturnType<typeof startFakeCore>;

/** The files of the tests' document can't tell their bytes. */
function fileOf(content: string | Uint8Array<ArrayBuffer>, name: string): File {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  // One second after the epoch, which comes back as the first note's updated_at.
  return Object.assign(new File([bytes], name, { lastModified: 1000 }), {
    arrayBuffer: async () => bytes.buffer,
  });
}

beforeEach(async () => {
  // The document of the tests knows no drag events.
  vi.stubGlobal('DragEvent', MouseEvent);
  // Four types are known and txt is not enabled, so off.txt and photo.jpg are refused for
  // different reasons: one is switched off, the other unknown.
  const types = ['md', 'txt', 'excalidraw', 'pdf'].map(
    (id) => ({ id, name: id, format: 'text', extensions: [id] }) as const,
  );
  // Starts again for each test, so the ids also tell how many notes were made.
  let id = 0;
  core = startFakeCore({
    'external-file:get-file-types': () => ({
      success: true,
      data: { types, enabled: ['md', 'excalidraw', 'pdf'] },
    }),
    'external-file:import-markdown': (text, path) => ({
      success: true,
      data: {
        title: null,
        tags: ['t'],
        created: null,
        content: text,
        missingImages: text.includes('![') ? [`${path}.png`] : [],
        otherFiles: [],
      },
    }),
    'external-file:convert': (bytes) =>
      bytes.length === 0
        ? { success: false, error: '' }
        : {
            success: true,
            data: {
              title: 'Report',
              markdown: 'read',
              sourceType: 'pdf',
              sourceLabel: 'PDF',
              skippedImages: 2,
            },
          },
    'note:create': () => ({ success: true, data: noteRecord({ id: ++id }) }),
  });
  Object.assign(appBridge.system, { getPathForFile: ({ name }: File) => `/in/${name}` });
  // The accepted extensions are kept in the module, so they must be read again once the fake core
  // can answer.
  await refreshNoteFileExtensions();
});

it('makes notes of what it can, names the rest and shows the last note', async () => {
  useStore.setState({ currentView: 'todo', noteTrashOpen: true });
  // The first file is UTF-16 with a byte order mark: 60 4f and 7d 59 are the two characters of 你好.
  // Its name checks that the extension is compared in lower case and that the title loses just the
  // last part.
  const files = [
    fileOf(new Uint8Array([0xff, 0xfe, 0x60, 0x4f, 0x7d, 0x59]), 'a.b.MD'),
    fileOf('![](b.png)', 'b.md'),
    fileOf('x', 'off.txt'),
    fileOf('x', 'photo.jpg'),
    fileOf(new Uint8Array(MAX_NOTE_FILE_BYTES + 1), 'big.md'),
    fileOf('PK\x03\x04\0', 'packed.md'),
    fileOf('{}', 'bad.excalidraw'),
    fileOf('{"elements":[]}', 'board.excalidraw'),
    fileOf('', 'empty.pdf'),
    fileOf('x', 'r.pdf'),
  ];
  // The import shifts the files out of this very array. Answering false means that the user has
  // stayed, so the last note may be shown.
  const result = await importFilesAsNotes(files, () => false);

  expect(result.severity).toBe('warning');
  // The count comes first, then the problems in the order of the files. Four of the ten become
  // notes; b.md and r.pdf are among them and are still named, because they lost images.
  expect(result.message.split('；')).toEqual([
    '已打开 4 个文件并保存为笔记',
    'b.md：1 张图片未找到（/in/b.md.png）',
    'off.txt：这种文件没有在「设置 → 笔记与文件」里开启',
    'photo.jpg：它不能单独成为笔记，可以拖进一篇笔记的正文',
    'big.md：文件超过 20 MB',
    'packed.md：这不是文本文件',
    'bad.excalidraw：画布格式无效',
    'empty.pdf：无法解析这个文件',
    'r.pdf：2 张图片未显示',
  ]);
  expect(core.asked('note:create').flat()).toMatchObject([
    { title: 'a.b', content: '你好', tags: ['t'], updated_at: '1970-01-01T00:00:01.000Z' },
    { title: 'b' },
    { title: 'board', note_type: 'whiteboard' },
    { title: 'Report', content: 'read' },
  ]);
  expect(useStore.getState()).toMatchObject({
    selectedNoteId: 4,
    currentView: 'notes',
    noteTrashOpen: false,
  });
});

it('has files wait in line that come while others are read, and goes on naming what was refused', async () => {
  renderInPage(
    <ErrorProvider>
      <div data-note-file-drop>
        <NoteFileDropHandler />
      </div>
    </ErrorProvider>,
  );
  const list = screen.getByRole('button', { name: '打开文件' });
  list.focus();
  const drop = (name: string, content = '') =>
    fireEvent.drop(list, { dataTransfer: { files: [fileOf(content, name)] } });
  // The second drop comes before the first is done and joins its line, so one message counts both.
  for (const name of ['a.md', 'b.md']) drop(name);
  await screen.findByText('已打开 2 个文件并保存为笔记');
  // A NUL character is enough for a file not to count as text.
  drop('packed.md', '\0');
  await screen.findByText('已打开 0 个文件并保存为笔记；packed.md：这不是文本文件');
  drop('c.md');
  await screen.findByText('已打开 1 个文件并保存为笔记');
  // The later success must not push the refusal off the screen before the user has read it.
  expect(screen.getByText(/packed\.md：这不是文本文件/)).toBeTruthy();
});

// Here md is accepted and png is not. An unmarked place keeps a drop without any note file, and
// one marked "mixed" also keeps a drop that has both kinds. The list leaves even a lone picture to
// the window, while the assistant keeps even a note file.
it.each([
  ['editor', ['a.png'], 'element'],
  ['editor', ['a.png', 'a.md'], 'window'],
  ['text', ['a.png', 'a.md'], 'element'],
  ['text', ['a.md', 'b.md'], 'window'],
  ['list', ['a.png'], 'window'],
  ['assistant', ['a.md'], 'element'],
])('a drop on the %s of %j goes to the %s', (place, names, taker) => {
  // Exactly one entry is expected, so a drop that the window takes must not reach the element as
  // well.
  const takers: string[] = [];
  renderInPage(
    <div onDropCapture={() => takers.push('element')}>
      <p>editor</p>
      <p data-note-file-drop>list</p>
      <p data-own-file-drop>assistant</p>
      <p data-own-file-drop="mixed">text</p>
    </div>,
  );
  // The watcher answers how to end it; run after each case, that keeps its listeners out of the
  // next one.
  onTestFinished(watchFileDrops(() => takers.push('window')));
  fireEvent.drop(screen.getByText(place), {
    dataTransfer: { files: names.map((name) => fileOf('', name)) },
  });
  expect(takers).toEqual([taker]);
});
