import type {
  ConversationHead,
  ConversationMetadata,
  ConversationRecord,
  ConversationSource,
  DisplayMessage,
} from '../../common/types/ai/conversation';
import { jsonOrNothing } from '../utils/jsonOrNothing';
import { ConversationPictures } from './ConversationPictures';
import { StoredTables } from './StoredTables';
import { addColumn } from './schema/columns';

/** With everything that the language model has seen. It never leaves the core. */
export interface ConversationWithTranscript extends ConversationRecord {
  readonly transcript: readonly unknown[] | null;
}

/** A turn's result. A transcript or title that is left out stays; a transcript of null becomes empty. */
export interface ConversationTurn {
  readonly messages: readonly DisplayMessage[];
  readonly transcript?: readonly unknown[] | null;
  readonly title?: string | null;
  readonly updatedAt?: number;
}

interface ConversationRow extends Omit<ConversationRecord, 'source' | 'messages'> {
  readonly source: ConversationSource | '' | null;
  readonly messages: string;
}

type RowWithTranscript = ConversationRow & { readonly transcript: string | null };

const HEAD = 'id, title, note_id AS noteId, source, created_at AS createdAt, updated_at AS updatedAt';
const COLUMNS = `${HEAD}, messages`;
/** In bytes of what was said. */
const QUICKLY_COUNTED = 1_000_000;

/** The AI conversations: what the chat shows, and what the language model is sent. */
export class ConversationDAO extends StoredTables {
  readonly pictures = new ConversationPictures(this.manager);

  /** Creates a conversation or changes its metadata; what was said in it stays. */
  upsert(conversation: ConversationMetadata): ConversationRecord {
    if (!conversation.id) throw new Error('conversation.id is required');
    const now = Date.now();
    const noteId = conversation.noteId ? String(conversation.noteId) : null;
    const row = this.prepare<ConversationRow>(
      `INSERT INTO ai_conversations (id, title, note_id, source, messages, created_at, updated_at)
       VALUES (@id, @title, @noteId, @source, '[]', @createdAt, @updatedAt)
       ON CONFLICT (id) DO UPDATE SET
         title = excluded.title, note_id = excluded.note_id, source = excluded.source,
         updated_at = excluded.updated_at
       RETURNING ${COLUMNS}`,
    ).get({
      id: conversation.id,
      title: conversation.title ?? '',
      noteId,
      source: conversation.source || defaultSource(noteId),
      createdAt: conversation.createdAt ?? now,
      updatedAt: conversation.updatedAt ?? now,
    });
    if (!row) throw new Error(`Conversation ${conversation.id} was not stored`);
    return readRow(row);
  }

  /** Stores a turn. Null when the conversation doesn't exist. */
  saveSession(id: string, turn: ConversationTurn): ConversationWithTranscript | null {
    return this.inTransaction(() => this.writeSession(id, turn));
  }

  private writeSession(id: string, turn: ConversationTurn): ConversationWithTranscript | null {
    const row = this.prepare<RowWithTranscript>(
      `UPDATE ai_conversations SET
         messages = @messages,
         transcript = coalesce(@transcript, transcript),
         title = coalesce(@title, title),
         updated_at = @updatedAt
       WHERE id = @id RETURNING ${COLUMNS}, transcript`,
    ).get({
      id,
      // A list that can't be written throws: the stored conversation must not give way to an empty one.
      messages: this.pictures.takeOut(id, JSON.stringify(turn.messages)),
      transcript:
        turn.transcript === undefined
          ? null
          : this.pictures.takeOut(id, JSON.stringify(turn.transcript ?? [])),
      title: turn.title ?? null,
      updatedAt: turn.updatedAt ?? Date.now(),
    });
    return row ? readRowWithTranscript(row) : null;
  }

  getById(id: string, options: { readonly withTranscript: true }): ConversationWithTranscript | null;
  getById(id: string, options?: { readonly withTranscript?: false }): ConversationRecord | null;
  getById(id: string, { withTranscript = false } = {}): ConversationRecord | null {
    if (withTranscript) {
      const row = this.prepare<RowWithTranscript>(
        `SELECT ${COLUMNS}, transcript FROM ai_conversations WHERE id = ?`,
      ).get(id);
      return row ? readRowWithTranscript(row) : null;
    }
    const row = this.prepare<ConversationRow>(`SELECT ${COLUMNS} FROM ai_conversations WHERE id = ?`).get(id);
    return row ? readRow(row) : null;
  }

  /** Gives the pictures that earlier versions have written into the text a place of their own. */
  settlePictures(id: string): void {
    const row = this.prepare<{ readonly messages: Buffer; readonly transcript: Buffer | null }>(
      `SELECT CAST(messages AS BLOB) AS messages, CAST(transcript AS BLOB) AS transcript
       FROM ai_conversations WHERE id = ? AND octet_length(messages) > ${QUICKLY_COUNTED}`,
    ).get(id);
    if (!row) return;
    // Of hundreds of megabytes only what is left is worth decoding, which takes seconds.
    const settle = (json: Buffer | null) => json && this.pictures.takeOut(id, json.toString('latin1'));
    const decode = (settled: string | null) => settled && Buffer.from(settled, 'latin1').toString();
    this.inTransaction(() => {
      const [messages, transcript] = [settle(row.messages), settle(row.transcript)];
      if (messages?.length === row.messages.length) return;
      const update = this.prepare('UPDATE ai_conversations SET messages = ?, transcript = ? WHERE id = ?');
      update.run(decode(messages), decode(transcript), id);
    });
  }

  /** Most recently updated first. */
  getHeads(): ConversationHead[] {
    const rows = this.prepare<Omit<ConversationHead, 'source'> & Pick<ConversationRow, 'source'>>(
      `SELECT ${HEAD},
         CASE WHEN octet_length(messages) > ${QUICKLY_COUNTED} THEN NULL
              WHEN json_valid(messages) THEN json_array_length(messages) ELSE 0 END AS messageCount
       FROM ai_conversations ORDER BY updated_at DESC`,
    );
    return rows.all().map((row) => ({ ...row, source: row.source || defaultSource(row.noteId) }));
  }

  /** The conversations in which a card or a step is marked as running, found without parsing them all. `instr` is slow. */
  findIdsWithRunningWork(): string[] {
    const rows = this.prepare<{ readonly id: string }>(
      `SELECT id FROM ai_conversations WHERE messages GLOB '*"status":"running"*'`,
    );
    return rows.all().map(({ id }) => id);
  }

  /** Whether there was something to delete. */
  delete(id: string): boolean {
    return this.prepare('DELETE FROM ai_conversations WHERE id = ?').run(id).changes > 0;
  }

  /** Answers how many were deleted. */
  deleteMany(ids?: readonly string[] | null): number {
    return this.manager.transaction(() => (ids ?? []).filter((id) => this.delete(id)).length)();
  }

  protected override prepare<Row>(sql: string) {
    // The base table lacks this column. Asking each time costs microseconds and holds for every connection.
    addColumn(this.getDB(), 'ai_conversations', 'transcript', 'TEXT');
    return super.prepare<Row>(sql);
  }
}

function readRow(row: ConversationRow): ConversationRecord {
  return { ...row, source: row.source || defaultSource(row.noteId), messages: readList(row.messages) };
}

function readRowWithTranscript(row: RowWithTranscript): ConversationWithTranscript {
  return { ...readRow(row), transcript: row.transcript ? readList(row.transcript) : null };
}

function defaultSource(noteId: string | null): ConversationSource {
  return noteId ? 'note' : 'general';
}

/** Text that doesn't hold a list reads as an empty one. */
function readList<Entry>(text: string): Entry[] {
  const value = jsonOrNothing(text);
  return Array.isArray(value) ? value : [];
}
