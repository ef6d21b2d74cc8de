// What the user's words allow before any model is asked.

const SENSITIVE = [
  /sk-[a-z\d]{16}|\bsk-[\w-]{16}/i,
  /api[_-]?key/i,
  /(token|password)\s*[:=]/i,
  /密码\s*[是:：为]/,
  // Numbers of bank cards and of identity cards.
  /\b(\d{15,19}|\d{17}x)\b/i,
];

// A line break begins a sentence itself, so the blanks after a beginning need not hold one. What is to be done tomorrow is a
// todo, and nothing for the memory.
const EXPLICIT = [
  /(^|[，,。.!！?？\n])[^\S\n]*((请|帮我|给我|麻烦|以后|你|要|一定|千万)\s*)*(记住|记下|记一下|(别|不要)忘[了记掉](?!.{0,4}[今明后][天早晚])|忘掉|忘记|(?<=请你?)忘了|把[^，。！？\n]{1,30}忘[掉记了]|(删除|更新).{0,12}记忆)/,
  // "记得" mostly begins a wish for this one answer. A lasting one is about the user, or about later.
  /(^|[，,。.!！?？\n])[^\S\n]*(?=[^，,。.!！?？\n]*(记得[：:，,]?\s*叫?我|以后|今后|每次))(?![^，,。.!！?？\n]*[吗么嘛呢])((请|帮我|麻烦|以后|今后|每次|你|都|要|一定|千万)\s*)*记得(?!.{0,4}[今明后][天早晚])/,
  /我[^。.!！?？\n]{0,40}[，,]\s*((请|你|要|一定|千万)\s*)*记得[哦啊呀喔哈]?\s*($|[。.!！~～\n])/,
  /(^|[.!?\n])[^\S\n]*((can|could|will|would) you\s+|i(['’]d like| want) you to\s+|please\s+|also,?\s+)*((remember|keep in mind|((don['’]?t|do not|never) )?forget(?! it\b))\b(?! to .*\b(today|tonight|tomorrow)\b)|update my memor)/i,
];

const SENTENCES = /(?<=[。.!！?？\n])/;
/** A question, or what is to be done at a time. */
const PASSING = /怎么|[今明后][天早晚]|(?<!每个?)(周|星期|礼拜)[一二三四五六日天末]/;
/** Of the user, or for later. */
const FOR_MEMORY = /(?<![帮给替])我|记忆|以后|\b(i|my|about me|always)\b/i;

const FORGET =
  /(?<!别|不要)(忘掉|忘记|(?<=请你?|把[^，。！？\n]{1,30})忘了)|删除.{0,12}记忆|(?<!don['’]?t |do not |never )\bforget\b/i;

const LASTING = [
  /我(更喜欢|偏好|习惯|通常|一直|长期)/,
  /我的(职业|专业|母语)/,
  /我(目前|正在)?(就读于|任职于|从事)/,
  /我是.{0,30}(学生|工程师|教师|设计师|研究员|程序员)/,
  /\bI (prefer|usually|always|work as|study at)\b/i,
];

/** Commas and the like can belong to a password, unless a blank follows. */
const CLAUSES = /(?<=[。，；！？\n]|[,.;!?]\s)/;
/** The secret itself comes in the next clause. */
const ANNOUNCES = /[是:：为=]\s*$/;

export function isSensitive(text: string): boolean {
  return SENSITIVE.some((pattern) => pattern.test(text));
}

/** What else a text says. */
export function withoutSecrets(text: string): string {
  if (!isSensitive(text)) return text;
  let isAnnounced = false;
  const harmless = text.split(CLAUSES).filter((clause) => {
    const isSecret = isAnnounced || isSensitive(clause);
    isAnnounced = isSecret && (clause.trim() === '' || ANNOUNCES.test(clause));
    return !isSecret;
  });
  const rest = harmless.join('').trim();
  // A secret can also stand across two clauses.
  return isSensitive(rest) ? '' : rest;
}

/** The user asks for something to be remembered, corrected or forgotten. */
export function isExplicitRequest(text: string): boolean {
  return EXPLICIT.some((pattern) => pattern.test(text));
}

/** Of what else "帮我记一下，周五交水费" or "别忘了写上日期" can mean, only a model can tell. */
export function surelyAsksToRemember(text: string): boolean {
  const wishes = text.split(SENTENCES).filter((sentence) => !PASSING.test(sentence));
  return isExplicitRequest(wishes.join('')) && FOR_MEMORY.test(wishes.join(''));
}

export function asksToForget(text: string): boolean {
  return FORGET.test(text);
}

export function isLastingStatement(text: string): boolean {
  return LASTING.some((pattern) => pattern.test(text));
}
