/*
 * Builds a large user-data folder on top of the one from makeTodoFolder: pictures as plain files
 * first, then notes, their history and conversations in the database. The notes must be in before
 * addHistory, which derives versions and changes from the rows of the notes table. Texts and
 * pictures are random, so two folders agree in counts and titles but not in their bytes.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, utimesSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { subDays } from 'date-fns';
import { ConversationDAO } from '../../../core/dao/ConversationDAO';
import { DatabaseManager } from '../../../core/dao/DatabaseManager';
import { NoteDAO } from '../../../core/dao/NoteDAO';
import { TodoDAO } from '../../../core/dao/TodoDAO';
import { toStoredTime } from '../../../core/utils/files/fileTimes';
import { completeDueTodos } from './fullFolder';
import { makeTodoFolder } from './todoFolder';

const NOTES = 20_000;
const WHITEBOARDS = 300;
const TODOS = 15_000;
/**
 * Shared by addPictures and addNotes: note 7 links to images/7.png. It must not exceed NOTES, or
 * some pictures would have no note.
 */
const PICTURES = 3000;
const CONVERSATIONS = 2000;

/** Of the one note with 57,000 characters. */
export const LONG_NOTE = '长篇手稿';
/** Stands in few notes. */
export const RARE_WORD = '琥珀色';

const WORDS =
  '会议 记录 设计 下周 完成 讨论 编辑器 计划 我们 他们 一起 阅读 关于 时间 花园 北京 旅行 the plan for a new editor was discussed with everybody in March and 预算 问题 解决 想法 书 作者 第二章 生活 工作 家人 晚饭 天气 很好 因为 所以 可是 然后'.split(
    ' ',
  );

/**
 * The user-data folder of somebody who has used the program for years: 150 MB of notes, each with an older version, and a
 * change log that holds copies of them all.
 */
export async function makeYearsFolder(): Promise<string> {
  const folder = await makeTodoFolder(TODOS);
  addPictures(folder);
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  completeDueTodos(new TodoDAO(manager));
  manager.transaction(() => {
    addNotes(new NoteDAO(manager));
    addHistory(manager);
    addConversations(new ConversationDAO(manager));
  })();
  manager.close();
  return folder;
}

function addNotes(notes: NoteDAO): void {
  const write = (title: string, content: string, age: number, isBoard = false) => {
    const time = toStoredTime(subDays(new Date(), age));
    const type = isBoard ? 'whiteboard' : 'markdown';
    const fields = { title, content, note_type: type, created_at: time, updated_at: time } as const;
    notes.createInTransaction(fields, { skipChangeLog: true });
  };
  for (let number = 0; number < WHITEBOARDS; number++) write(`草图 ${number}`, drawScene(100), 10, true);
  // 7919 shares no factor with 1000, so each run of 1,000 notes takes every step from 0 to 0.999
  // once, in mixed order. The fifth power keeps most lengths near 300: note 500 gets 0.5 and so
  // 300 + 19,000 / 32, about 894 characters, while 0.999 gives some 19,200.
  for (let number = 0; number < NOTES; number++) {
    // Most notes are short, and a few are very long.
    const length = 300 + 19_000 * (((number * 7919) % 1000) / 1000) ** 5;
    // Notes 0, 5000, 10,000 and 15,000.
    const rare = number % 5000 === 0 ? RARE_WORD : '';
    const picture = number < PICTURES ? `\n\n![](images/${number}.png)` : '';
    // In days, oldest first: note 0 is 2,000 days old and note 10,000 is 1,000.
    const age = ((NOTES - number) * 2000) / NOTES;
    write(`笔记 ${number}`, `${writeText(length)}${rare}${picture}`, age);
  }
  write(LONG_NOTE, writeText(57_000), 0);
}

/**
 * Goes on until the length is reached, so the last word can overshoot it a little. About 2 in 100
 * words end a paragraph, 28 are followed by a space, and the rest run straight into the next.
 */
function writeText(length: number): string {
  let text = '';
  while (text.length < length) {
    text += WORDS[Math.floor(Math.random() * WORDS.length)];
    const dice = Math.random();
    if (dice < 0.02) text += '。\n\n';
    else if (dice < 0.3) text += ' ';
  }
  return text;
}

function drawScene(count: number): string {
  const elements = Array.from({ length: count }, (_, index) => ({
    id: `element-${index}`,
    type: 'rectangle',
    x: Math.random() * 2000,
    y: Math.random() * 2000,
    width: 120,
    height: 80,
    angle: 0,
    strokeColor: '#1e1e1e',
    backgroundColor: 'transparent',
    fillStyle: 'solid',
    strokeWidth: 2,
    strokeStyle: 'solid',
    roughness: 1,
    opacity: 100,
    groupIds: [],
    seed: index,
    version: 1,
    versionNonce: index,
    isDeleted: false,
  }));
  return JSON.stringify({
    type: 'excalidraw',
    version: 2,
    source: 'Zezar-local',
    elements,
    appState: {},
    fileMap: {},
  });
}

/** As if each note had been made and changed once with the history on, by an edition that kept every copy. */
function addHistory(manager: DatabaseManager): void {
  const copy = `json_object('id', id, 'sync_id', sync_id, 'title', title, 'content', content, 'tags', tags,
                            'category', category, 'note_type', note_type, 'meta', meta)`;
  // SQLite builds the rows itself, so no content passes through JavaScript. Each note gives one
  // version, and the cross join with two operations gives two changes. The versions keep whole
  // seconds times 1000, the changes an ISO text with milliseconds.
  manager.getDatabase().exec(`
    INSERT INTO note_versions (note_id, snapshot, created_at)
      SELECT id, ${copy}, CAST(strftime('%s', updated_at) AS INTEGER) * 1000 FROM notes;
    INSERT INTO changes (entity_type, entity_id, operation, change_data, device_id, created_at)
      SELECT 'note', sync_id, operation, ${copy}, 'bench', strftime('%Y-%m-%dT%H:%M:%fZ', updated_at)
      FROM (SELECT 'create' AS operation UNION ALL SELECT 'update') CROSS JOIN notes;
  `);
}

function addConversations(conversations: ConversationDAO): void {
  for (let number = 0; number < CONVERSATIONS; number++) {
    // The id that upsert answers also starts the message ids, which keeps them apart between
    // conversations.
    const { id } = conversations.upsert({ id: `conversation-${number}`, title: `对话 ${number}` });
    const messages = Array.from({ length: 6 }, (_, index) => ({
      id: `${id}-${index}`,
      role: index % 2 ? ('assistant' as const) : ('user' as const),
      content: writeText(1000),
    }));
    conversations.saveSession(id, { messages });
  }
}

function addPictures(folder: string): void {
  const images = path.join(folder, 'images');
  mkdirSync(images);
  for (let number = 0; number < PICTURES; number++) {
    const file = path.join(images, `${number}.png`);
    writeFileSync(file, randomBytes(10_000));
    utimesSync(file, subDays(new Date(), 60), subDays(new Date(), 60));
  }
}
