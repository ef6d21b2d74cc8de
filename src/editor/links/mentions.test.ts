/*
 * Pins down where a title counts as an unlinked mention, what the link for it looks like, and how
 * snippets and excerpts are cut. Listing and linking are checked on the same texts, because a note
 * that is listed must also be one that the button can change.
 */
import { describe, expect, it } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { toPageNote } from '../../store/main/notes/noteList';
import { linkUnlinkedMentions, unlinkedMentionSnippet } from './mentions';
import { extractSection, notePreviewExcerpt } from './previewLines';
import { backlinkSnippet, listUnlinkedMentions } from './referringNotes';

describe('a mention', () => {
  // The link takes the spelling of the title, not that of the text. A letter, digit or underscore
  // next to the word rules it out, and so do the Han characters around the first 项目. The title
  // with "$&" and parentheses shows that neither the search nor the insertion treats them as
  // special.
  it.each([
    ['Plan', 'Plan, plan PLAN and [[plan]]', '[[Plan]], [[Plan]] [[Plan]] and [[plan]]'],
    ['Plan', 'Planet my_Plan Plan2 (Plan)', 'Planet my_Plan Plan2 ([[Plan]])'],
    ['项目', '这个项目很好，这是「项目」的计划', '这个项目很好，这是「[[项目]]」的计划'],
    [
      '项目',
      'https://a.example/x：项目，《www.a.example》项目',
      'https://a.example/x：[[项目]]，《www.a.example》[[项目]]',
    ],
    ['Plan', '`$&`Plan $x$ plan\r\n\r\n- [ ] Plan', '`$&`[[Plan]] $x$ [[Plan]]\r\n\r\n- [ ] [[Plan]]'],
    ['a $& (b)', 'see A $& (b).', 'see [[a $& (b)]].'],
    ['Plan', '<b>Plan</b> [a](https://a.example) Plan', '<b>[[Plan]]</b> [a](https://a.example) [[Plan]]'],
    ['Plan', '> [!note]\n> Plan\n\n- a\n\n    Plan', '> [!note]\n> [[Plan]]\n\n- a\n\n    [[Plan]]'],
  ])('of %s is linked in %j', (title, text, linked) => {
    expect(linkUnlinkedMentions(text, title).content).toBe(linked);
  });

  // Each text holds the title as a whole word, so it is the masked markup or the character in
  // front that excludes it. In "Go!Plan [Plan] \Plan" that is the character: brackets put there
  // would make an embed, a third bracket or an escape.
  it.each([
    ['Plan', '`Plan` ``a ` Plan``\n\n```\nPlan\n```\n\n~~~\nPlan'],
    ['Plan', 'a\n\n    Plan'],
    ['Plan', '$Plan$ \\(Plan\\)\n\n$$\nPlan\n$$'],
    ['Plan', 'https://site.example/Plan <app://note/Plan> www.site.example/Plan plan@site.com'],
    ['Plan', 'Plan.md and plan.docx'],
    ['计划', '见 计划.docx，改计划.md'],
    ['Plan', '![](images/Plan.png) [the Plan](a) [a](b(c)/Plan "Plan") [![Plan](a) Plan](b)'],
    ['Plan', '[my Plan][1] [a Plan]\n\n[1]: Plan\n  "Plan"\n[a plan]: b'],
    ['Plan', '<img alt="Plan"\n  src="Plan"> <!-- Plan --> <code>Plan</code> </Plan>'],
    ['Plan', ':::zezar-table v=1\n{"version":1,"rows":[[{"text":"Plan"}]]}\n:::'],
    ['Plan', '#Plan #my-plan [[Other|Plan]] \\[\\[Other#Plan\\]\\]'],
    ['Plan', 'Go!Plan [Plan] \\Plan'],
    ['note', '> [!note]\n> a\n\n::: note\nb\n:::'],
    ['red', '{red}a{/} {color:red}a{/color} @red{a} =={red}a=='],
    ['color', '{color:red}a{/color}'],
    ['12', '12. a &#12;'],
  ])('of %s is neither listed nor linked in %j', (title, text) => {
    // The count of 0 matters as well: convertMentions then writes nothing.
    expect(unlinkedMentionSnippet(text, title)).toBe('');
    expect(linkUnlinkedMentions(text, title)).toEqual({ content: text, count: 0 });
  });

  // A closing bracket in the title would end the link early, so the full-width one replaces it.
  it.each([
    ['C# notes', '[[C# notes]]'],
    ['a|b', '[[a|b]]'],
    ['a] b', '[[a］ b]]'],
  ])('of %s is linked as its title can be read', (title, link) => {
    expect(linkUnlinkedMentions(`see ${title}`, title).content).toBe(`see ${link}`);
  });

  // With 30,000 openers, a pattern that reads on to the end from each of them would take quadratic
  // time and run into the time limit of the test.
  it.each(['[', '[a](', '<a ', '<code>', '[[', '{', 'a.', '> '])('is found behind many open %j', (opener) => {
    expect(linkUnlinkedMentions(`${opener.repeat(30_000)}\n\nPlan`, 'Plan').count).toBe(1);
  });
});

it('lists the first 50 other texts that name a title and do not link to it', () => {
  const notes = Array.from({ length: 60 }, (_, id) =>
    toPageNote(
      noteRecord({
        id,
        title: `n${60 - id}`,
        content: 'a plan',
        note_type: id === 2 ? 'whiteboard' : 'markdown',
      }),
    ),
  );
  // Ids 0, 1 and 2 drop out as the current note, a linking note and a whiteboard. Of the remaining
  // 57, the first 50 are ids 3 to 52, and these are then ordered by title with numbers compared as
  // numbers: id 52 is "n8" and comes first, id 3 is "n57" and comes last.
  const search = { noteTitle: 'Plan', currentNoteId: 0, notes, linkingIds: new Set([1]) };
  expect(listUnlinkedMentions(search).map(({ id }) => id)).toEqual(
    Array.from({ length: 50 }, (_, at) => 52 - at),
  );
  // The trimmed title is a single letter. It stands as a word in each text, yet nothing is to be
  // listed.
  expect(listUnlinkedMentions({ ...search, noteTitle: ' a ' })).toEqual([]);
});

// The label of the link is quoted, not its target, and the bullet may be kept or dropped.
it('quotes the line that holds the link', () => {
  expect(backlinkSnippet('[[Other]] title\n- **see** [[Title#Part|here]]', 'title')).toMatch(
    /^(• )?see here$/,
  );
});

it('cuts a section out of a note, and the front matter off it', () => {
  const note = '---\na: b\n---\n## Planning\n## Plan\nx\n### Detail\ny\n## Next';
  // Case and outer blanks are ignored, but "Planning" is no match. The section includes deeper
  // headings and ends at the next one of its own level.
  expect(extractSection(note, ' plan')).toBe('## Plan\nx\n### Detail\ny');
  expect(extractSection(note, 'pla')).toBe('');
  expect(notePreviewExcerpt(note)).toMatch(/^## Planning/);
  expect(notePreviewExcerpt('x'.repeat(2000))).toHaveLength(1200);
});
