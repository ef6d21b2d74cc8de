// Answers events of the page's elements; a click sends the input's value to `write`.
addEventListener('pn-input', () => document.querySelector('pn-button').setAttribute('variant', 'primary'));
addEventListener('pn-delete', ({ target }) => target.remove());
addEventListener('pn-click', () =>
  ZezarPlugin.executeCommand('write', { title: document.querySelector('pn-input').value }),
);
