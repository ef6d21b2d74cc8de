// On activation, registers two commands that open the sample's windows and two hidden ones that
// answer with data or write a note, then adds a global style.
runtime.onActivate(async () => {
  // Returns a function, so the window opens when the command runs, not at registration.
  const open = (url, title) => () => runtime.ui.openWindow({ url, title, width: 560, height: 520 });
  runtime.registerCommand({ id: 'elements', title: '打开元素窗口' }, open('elements.html', '元素'));
  runtime.registerCommand(
    { id: 'hooks', title: '打开待办窗口', surfaces: ['toolbar:notes'] },
    open('hooks.html', '待办'),
  );
  runtime.registerCommand({ id: 'suggest', hidden: true }, () => ({ allTags: ['插件建议'] }));
  runtime.registerCommand({ id: 'write', hidden: true }, async ({ title }) => {
    const { data } = await runtime.notes.create({ title, content: '插件写的正文' });
    await runtime.ui.openNote(data.id);
    await runtime.notifications.show({ title: '已写入', body: title, type: 'success' });
  });
  await runtime.theme.registerGlobalStyle('mark', ':root { --sample-theme: on; }');
});
