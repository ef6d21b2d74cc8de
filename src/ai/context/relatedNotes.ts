/*
 * Finds the notes that fit a query or resemble the selected note, each with a score and the
 * reasons for it. Keywords are drawn once from the query and the selected note, then every note is
 * rated by shared tags, title, content and freshness. Notes are filtered, sorted and cut before
 * the results are built, so excerpts are made only for those that stay. scoreRelatedNote applies
 * the same rating to a single note.
 */
import type { RelatedNote } from '../../../common/types/ai/contextPackage';
import type { PageNote } from '../../../common/types/notes/note';
import { findNoteById } from '../../utils/notes/noteLookup';
import { joinTags } from '../../utils/notes/tags';
import { ageLabels, daysSince, recordTime } from './ages';
import { clipWithEllipsis, noteContextText } from './contextText';
import { extractKeywords } from './keywords';
import { loweredText, noteWords } from './noteWords';

interface NoteRelevance {
  readonly score: number;
  readonly reasons: readonly string[];
}

export interface RelatedNotesQuery {
  readonly notes?: readonly PageNote[];
  readonly selectedNoteId?: number | string | null;
  readonly query?: string;
  readonly limit?: number;
}

const POINTS = { tag: 6, titleHit: 3, similarTitle: 6, contentHit: 0.9 } as const;
const MOST = { tags: 3, titleHits: 4, contentHits: 6, reasons: 3 } as const;
/**
 * The bonus starts at 1.2 and loses a point in 45 days, so it is gone after 54. It is named as a
 * reason while above 0.8, which is for the first 18 days.
 */
const RECENCY = { points: 1.2, daysPerPoint: 45, worthNaming: 0.8 } as const;
/**
 * One shared tag, a similar title or two title hits give 6 and pass alone. Six content hits give
 * only 5.4, so they also need a little recency, from a time within about the last 49 days.
 */
const LEAST_SCORE = 5.5;
const QUERY_CHARS = 1600;
const EXCERPT_CHARS = 420;
const UNRELATED: NoteRelevance = { score: 0, reasons: [] };

/** The best first. */
export function findRelatedNotes({
  notes = [],
  selectedNoteId,
  query = '',
  limit = 5,
}: RelatedNotesQuery): RelatedNote[] {
  const current = findNoteById(notes, selectedNoteId);
  // The query stands before the note's description, so among words of the same script its own come
  // first and are the last to fall to the keyword limit.
  const keywords = extractKeywords(current ? `${query}\n${describeForQuery(current, QUERY_CHARS)}` : query);
  return notes
    .map((note) => ({ note, ...scoreByKeywords(note, keywords, current) }))
    .filter(({ score, reasons }) => score >= LEAST_SCORE && reasons.length > 0)
    .sort((one, other) => other.score - one.score)
    .slice(0, limit)
    .map(({ note, score, reasons }) => ({
      id: note.id,
      title: note.title,
      tags: joinTags(note.tags),
      excerpt: noteContextText(note, EXCERPT_CHARS),
      updated_at: note.updated_at,
      created_at: note.created_at,
      ...ageLabels(note),
      score: Math.round(score * 100) / 100,
      reasons,
    }));
}

export function scoreRelatedNote(
  candidate: PageNote,
  query: string,
  current?: PageNote | null,
): NoteRelevance {
  return scoreByKeywords(candidate, extractKeywords(query), current);
}

/** What others are compared with: the title, the tags and the beginning of the text. */
export function describeForQuery(note: PageNote, contentChars: number): string {
  return [note.title, joinTags(note.tags), clipWithEllipsis(noteWords(note), contentChars)].join('\n');
}

function scoreByKeywords(
  note: PageNote,
  keywords: readonly string[],
  current?: PageNote | null,
): NoteRelevance {
  // The current note would match itself in everything and take the first place.
  if (note.id === current?.id) return UNRELATED;
  const { title, content } = loweredText(note);
  const tags = findSome(current?.tags ?? [], MOST.tags, (tag) => note.tags.includes(tag));
  const titleHits = findSome(keywords, MOST.titleHits, (word) => title.includes(word));
  // A word already counted in the title isn't counted again here, so it brings 3 points and not
  // 3.9. That is why the title hits must be found first.
  const isContentHit = (word: string) => !titleHits.includes(word) && content.includes(word);
  const contentHits = findSome(keywords, MOST.contentHits, isContentHit);
  const isSimilar = !!current && areSimilar(loweredText(current).title.trim(), title);

  const base =
    POINTS.tag * tags.length +
    POINTS.titleHit * titleHits.length +
    (isSimilar ? POINTS.similarTitle : 0) +
    POINTS.contentHit * contentHits.length;
  // Must come before recency is added, or every fresh note would score something without being
  // related.
  if (base === 0) return UNRELATED;

  // At 22.5 days the bonus is 1.2 - 0.5 = 0.7, which counts but isn't named. An unreadable time
  // gives no bonus.
  const age = daysSince(recordTime(note));
  // A time from a clock that ran ahead counts as now, and no more.
  const recency = age === null ? 0 : Math.max(0, RECENCY.points - Math.max(0, age) / RECENCY.daysPerPoint);
  const reasons = [
    ...tags.map((tag) => `同标签：${tag}`),
    isSimilar ? '标题高度相近' : '',
    titleHits.length > 0 ? `标题命中：${titleHits.slice(0, 2).join('、')}` : '',
    contentHits.length > 0 ? `内容命中：${contentHits.slice(0, 3).join('、')}` : '',
    recency > RECENCY.worthNaming ? '最近更新' : '',
  ];
  // The order of the reasons decides which survive the cut: three shared tags push out the title
  // and content reasons, though their points still count.
  return { score: base + recency, reasons: reasons.filter(Boolean).slice(0, MOST.reasons) };
}

/**
 * An empty title is contained in every other and a single character in very many, so both need at
 * least two.
 */
function areSimilar(one: string, other: string): boolean {
  return one.length > 1 && other.length > 1 && (one.includes(other) || other.includes(one));
}

/** Looks no further once it has enough. */
function findSome(words: readonly string[], most: number, isHit: (word: string) => boolean): string[] {
  const hits: string[] = [];
  for (const word of words) if (hits.length < most && isHit(word)) hits.push(word);
  return hits;
}
