/** That there is a card. An answer on how the program works also speaks of cards. */
const SAYS_MADE = [
  /(已经?[^，。！？；\n]{0,10}(准备|生成|弹出|给出|发出|做好)|准备[好了]|(生成|给出|做)了)[^，。！？；\n]{0,30}确认卡/,
  /确认卡片?[^，。！？；\n后]{0,6}(已经?(为[你您])?(准备|生成|创建|更新|就绪|显示|弹出|给出|发)|准备好|生成了|如下|在下)/,
];

/** What the user is to do with it. In a manual the same words follow others in their clause, or stand in a list. */
const ASKS_FOR_YES = [
  /(^|[，。！？；：,.!?;:\s])(请|麻烦)[你您]?[^，。！？；\n]{0,8}(点击?确认|确认执行)/,
  /(没问题|合适)[^。！？；\n]{0,8}点击?确认/,
  /确认执行(吗|[？?])/,
];
const LIST_ITEM = /^\s*([-*+>|#•]|\d+[.)、）]|[（(]?[一二三四五六七八九十\d]+[)）、]|第.{1,3}步|步骤)/;

const SAYS_CHANGED = /已经?[^，。！？；\n准]{0,12}(改|换成|换为|加上|去掉|更新|调整)|重新(准备|生成|整理|做)/;

/**
 * Whether a reply tells the user that a card waits for their yes. Models like to say so instead of making one. While one does
 * wait it is true, unless the reply says that it now holds something else.
 */
export function claimsCard(reply: string, { whileOneWaits = false } = {}): boolean {
  const text = reply.replace(/\*\*|`/g, '').trim();
  const lastLine = text.slice(text.lastIndexOf('\n') + 1);
  const isClaim =
    SAYS_MADE.some((words) => words.test(text)) ||
    (!LIST_ITEM.test(lastLine) && ASKS_FOR_YES.some((words) => words.test(lastLine)));
  return isClaim && (!whileOneWaits || SAYS_CHANGED.test(text));
}
