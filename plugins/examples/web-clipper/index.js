const { onActivate, registerCommand, clips } = require('@zezar/sdk');

onActivate(() => {
  registerCommand({ id: 'web-clipper.receive', title: '接收网页剪藏', hidden: true }, receive);
});

/** What it returns is the answer to `POST /v1/clip`. */
async function receive({ payload }) {
  try {
    return await clips.save(payload);
  } catch (error) {
    return { error: error.message };
  }
}
