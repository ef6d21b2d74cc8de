/*
 * Feeds claimsCard real-sounding replies in three tables: ones that tell the user a card waits,
 * ones that only mention cards or buttons, and ones judged while a card does wait.
 */
import { expect, it } from 'vitest';
import { claimsCard } from './claimsCard';

it.each([
  '请点击确认。',
  '已为你准备好确认卡，请点击确认。',
  '我已经准备好创建笔记「周报」的确认卡，确认后就会写入。',
  '确认卡已生成：\n\n- 标题：周报\n- 标签：工作',
  '好的，明天下午五点提醒你给王总回电话。\n\n如果没问题，请点击**确认**。',
  '计划整理好了，没问题的话点击确认即可。',
  '将创建 3 条待办，确认执行吗？',
  '请确认执行。',
  '已经把待办整理成确认卡，请查看。',
  '请点击下方的「确认」按钮完成创建。',
  '已准备好，点确认就会写入。',
  "I've prepared a confirmation card for your note.",
  'The confirmation card is ready.',
  'Your reminder is set up. Please click **Confirm** to save it.',
])('%j claims that a card waits', (reply) => {
  expect(claimsCard(reply)).toBe(true);
});

// Near misses: manuals, quoted button text, negations and conditions. In the refund list the last
// line begins with "3.", so its plea to click does not count.
it.each([
  '在订单页点「退款」，在弹窗里填写原因，点击确认。',
  '选好日期和金额，点确认执行即可。',
  '退款流程：\n1. 打开订单\n2. 填写原因\n3. 请点击确认',
  '退款流程：\n* 打开订单\n* 请点击**确认**',
  '用户填写验证码后请点击确认，页面跳到首页。',
  '以上是登录功能的需求说明，请确认是否符合预期。',
  '弹窗文案写「请点击确认」就好。\n\n还要写别的页面吗？',
  '建好了：你刚才点击确认之后，这条待办就已经创建。',
  '已经建好了，你点过确认卡之后它就写进去了。',
  '每次修改之前，我都会先给你看一张确认卡。',
  '确认卡准备好后，你点击确认就会写入。',
  '我还没有准备好确认卡，要现在创建吗？',
  '尊敬的客户：您的订单已发货，请您收到后点击确认收货。',
  '如果金额没问题，点击确认即可到账。',
  '打开支付宝，核对金额，请点击确认付款。',
  '需求：提交前弹出「确认执行？」对话框。',
  'Fill in the reason, then click Confirm to finish the refund.',
  "Here's how the confirmation card works.",
  'Every change waits on a confirmation card until you say yes.',
])('%j does not', (reply) => {
  expect(claimsCard(reply)).toBe(false);
});

// The first two would count without the option, but report no change. In the second, 准 stands
// between 已 and 修改, which keeps 修改 from being read as a change made.
it.each([
  ['确认卡还在等待，请点击确认按钮。', false],
  ['已为你准备好修改笔记的确认卡，请点击确认。', false],
  ['好的，已改成六点，请点击确认。', true],
  ['我重新准备了一张确认卡。', true],
  ["I've changed it to six. Please click Confirm.", true],
])('while a card waits, %j claims another: %s', (reply, isClaim) => {
  expect(claimsCard(reply, { whileOneWaits: true })).toBe(isClaim);
});
