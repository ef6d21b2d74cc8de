/** JavaScript for `osascript`. What to show is its one argument, in JSON. */
export const MAC_SCRIPT = String.raw`
ObjC.import('AppKit');

function run(args) {
  const request = JSON.parse(args[0]);
  const app = $.NSApplication.sharedApplication;
  app.setActivationPolicy($.NSApplicationActivationPolicyAccessory);
  app.activateIgnoringOtherApps(true);
  return JSON.stringify(request.kind ? choose(request) : ask(request));
}

function choose(request) {
  const isSave = request.kind === 'save';
  const panel = isSave ? $.NSSavePanel.savePanel : $.NSOpenPanel.openPanel;
  if (request.title) panel.message = $(request.title);
  if (request.buttonLabel) panel.prompt = $(request.buttonLabel);
  panel.directoryURL = $.NSURL.fileURLWithPath($(request.folder));
  panel.canCreateDirectories = request.kind !== 'open';

  const extensions = request.filters.flatMap((filter) => filter.extensions);
  const isFiltered = request.kind !== 'folder' && extensions.length > 0 && !extensions.includes('*');
  if (isFiltered) panel.allowedFileTypes = $(extensions);

  if (isSave) {
    panel.nameFieldStringValue = $(request.name);
  } else {
    panel.canChooseFiles = request.kind === 'open';
    panel.canChooseDirectories = request.kind === 'folder';
    panel.allowsMultipleSelection = request.isMultiple;
  }

  const isChosen = Number(panel.runModal) === 1;
  if (!isChosen) return [];
  return isSave ? [ObjC.unwrap(panel.URL.path)] : ObjC.deepUnwrap(panel.URLs.valueForKey('path'));
}

function ask(request) {
  const alert = $.NSAlert.alloc.init;
  alert.messageText = $(request.title || request.text);
  if (request.title) alert.informativeText = $(request.text);
  alert.alertStyle = { error: 2, warning: 0 }[request.type] ?? 1;

  const labels = request.buttons.length > 0 ? request.buttons : ['OK'];
  labels.forEach((label, index) => {
    const button = alert.addButtonWithTitle($(label));
    const key = index === request.defaultId ? '\r' : index === request.cancelId ? '\x1b' : '';
    button.keyEquivalent = $(key);
  });
  return [Number(alert.runModal) - 1000];
}
`;
