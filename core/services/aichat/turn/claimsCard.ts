/** That there is a card. An answer on how the program works also speaks of cards. */
const SAYS_MADE = [
  /(已经?[^，。！？；\n]{0,10}(准备|生成|整理成|弹出|给出|发出|做好)|(?<!没有?|未|会)(准备[好了]|(生成|给出|做)了))[^，。！？；\n]{0,30}确认卡/,
  /确认卡片?[^，。！？；\n后]{0,6}(已经?(为[你您])?(准备|生成|创建|更新|就绪|显示|弹出|给出|发)|准备好(?!之?以?后)|生成了|如下|在下)/,
  /\bI(['’]ve| have) (just )?(prepared|created|made|generated|drafted|set up)\b[^.!?\n]{0,30} confirmation card/i,
  /\bhere(['’]?s| is) (the|a|your) confirmation card/i,
  /\bconfirmation card\b[^.!?\n]{0,30} (is|has been) (now )?(ready|waiting|prepared|created|below)/i,
];

/** The button of a card. "点击确认付款" leads to something else than a change. */
const PRESS = String.raw`点击?[^，。！？；\n]{0,4}确认(按钮|卡片?)?(即可)?($|[，。！？；：,.!?;:\s]|[^，。！？；\n]{0,6}(创建|保存|写入|添加|生成|修改|更新|删除|执行))`;
/** What the user is to do with it. In a manual the same words follow others in their clause, or stand in a list. */
const ASKS_FOR_YES = [
  new RegExp(`(^|[，。！？；：,.!?;:\\s])((请|麻烦)[你您]?[^，。！？；\\n后]{0,8}|(?=点击?下))${PRESS}`),
  new RegExp(`(没问题|合适|(准备|整理)好(?!之?以?后))[^。！？；\\n]{0,8}${PRESS}`),
  /(^|[，。！？；：,.!?;:\s])请[你您]?确认执行|确认执行(吗|[？?])/,
  /(^|[.!?;,:–—-]\s+)(please|just)\s+(click|press|hit|tap)\s+(on\s+)?(the\s+)?confirm\b/i,
  /\bplease confirm (on )?the card\b/i,
];
const LIST_ITEM = /^\s*([-*+>|#•]|\d+[.)、）]|[（(]?[一二三四五六七八九十\d]+[)）、]|第.{1,3}步|步骤)/;

const SAYS_CHANGED =
  /已经?[^，。！？；\n准]{0,12}(改|换成|换为|加上|去掉|更新|调整)|重新(准备|生成|整理|做)|\bI(['’]ve| have) (changed|updated|moved)\b/i;
/** All but the name of the button. */
const QUOTED = /[「“"](?!(确认.{0,2}|confirm)[」”"])[^」”"\n]*[」”"]/gi;

/**
 * Whether a reply tells the user that a card waits for their yes. Models like to say so instead of making one. While one does
 * wait it is true, unless the reply says that it now holds something else.
 */
export function claimsCard(reply: string, { whileOneWaits = false } = {}): boolean {
  const text = reply
    .replace(/\*\*|`/g, '')
    .replace(QUOTED, '')
    .replace(/[「」“”"]/g, '')
    .trim();
  const lastLine = text.slice(text.lastIndexOf('\n') + 1);
  const isClaim =
    SAYS_MADE.some((words) => words.test(text)) ||
    (!LIST_ITEM.test(lastLine) && ASKS_FOR_YES.some((words) => words.test(lastLine)));
  return isClaim && (!whileOneWaits || SAYS_CHANGED.test(text));
}
