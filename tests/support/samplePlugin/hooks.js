function Todos() {
  const { Components, useZezarTags, useZezarTheme, useZezarTodos } = ZezarReact;
  const { Alert, Button, Chip, Stack } = Components;
  const draw = React.createElement;
  const { todos, createTodo, toggleComplete } = useZezarTodos();
  const { error, fetchTags } = useZezarTags();
  // `void` drops the result, since React takes an effect's return value for its cleanup.
  React.useEffect(() => void fetchTags(), [fetchTags]);
  return draw(
    Stack,
    { spacing: 2 },
    draw(Alert, { severity: 'warning' }, `${useZezarTheme().mode} · ${error}`),
    draw(Button, { variant: 'contained', onClick: () => createTodo({ content: '浇花' }) }, '添加'),
    todos.map(({ id, content, completed }) =>
      draw(Chip, { key: id, label: `${content}${completed ? ' ✓' : ''}`, onClick: () => toggleComplete(id) }),
    ),
  );
}

addEventListener(
  'Zezar-plugin-ready',
  () => ZezarReact.createReactRoot(document.getElementById('root'), React.createElement(Todos)),
  { once: true },
);
