/*
 * Puts one conflicting note to the user through the configured handler and hands back the side
 * chosen. The remote text is fetched first and tested against the agreed one, so that changes
 * which don't collide raise no question. A failed download or a failing handler is logged and ends
 * in a value, not in a throw.
 */
import type { NoteItem } from '../../../../../common/types/sync/sync';
import { collide } from '../../joinNotes';
import { withoutRowId } from '../../records';
import type { Pass } from '../Pass';
import { findAgreedText } from '../planning/agreedNotes';
import type { Entries } from '../planning/tasks';
import { getRemotePath } from '../remoteFolder';

/**
 * Which side the user wants of a note whose text changed on both. Null when nobody is asked, since nothing collides, or
 * nobody answers.
 */
export async function askAboutConflict(
  pass: Pass,
  note: NoteItem,
  entries: Entries,
): Promise<'local' | 'remote' | null> {
  const { config, log } = pass;
  if (!config.syncIPCHandler || config.conflictStrategy !== 'ask') return null;
  const { remoteEntry, cachedEntry } = entries;
  const remoteVersion = await downloadForConflict(
    pass,
    getRemotePath(pass, note.id, remoteEntry?.ext),
    note.id,
  );
  const base = findAgreedText(pass, note, entries);
  const states = { base, earlier: remoteVersion ?? '', later: note.content };
  if (base !== undefined && remoteVersion !== null && !collide(note.note_type, states)) return null;
  log.info(`[Conflict] 检测到冲突: ${note.id}`);
  const isWhiteboard = cachedEntry?.ext === '.wb' || cachedEntry?.meta?.note_type === 'whiteboard';
  try {
    const answer = await config.syncIPCHandler.requestConflictResolution({
      fileId: note.id,
      fileName: note.title || note.id,
      fileType: isWhiteboard ? 'whiteboard' : 'note',
      localVersion: withoutRowId(note),
      remoteVersion,
      localTime: note.updated_at,
      remoteTime: remoteEntry?.t ?? 0,
    });
    log.info(`[Conflict] 用户选择${answer === 'local' ? '本地' : '远程'}版本: ${note.id}`);
    return answer;
  } catch (error) {
    log.error(`冲突解决失败: ${note.id}`, error);
    log.info(`[Conflict] 回退到时间戳策略: ${note.id}`);
    return null;
  }
}

/**
 * Null means the download failed, while '' is a remote file that is really empty; the caller
 * treats the two differently.
 */
async function downloadForConflict({ client, log }: Pass, remotePath: string, fileId: string) {
  try {
    return await client.downloadText(remotePath);
  } catch (error) {
    log.error(`下载远程内容失败: ${fileId}`, error);
    return null;
  }
}
