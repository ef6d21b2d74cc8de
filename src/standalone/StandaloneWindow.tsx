/*
 * Turns the window's start into the content that fits it. The hook reports one of three phases,
 * and once it is ready a switch on the window type picks the component, most of them loaded
 * lazily. Some work is already begun while this module is evaluated, before anything is drawn, so
 * that a note's text can appear sooner. Beside the content stand extras such as dialogs, which
 * have a boundary of their own.
 */
import Box from '@mui/material/Box';
import { expectEarlyWords } from '../editor/note/earlyNoteWords';
import { LazyChristmasSnow } from '../shell/decor/LazyChristmasSnow';
import { TitleBar } from '../shell/titleBar/TitleBar';
import { useStore } from '../store/useStore';
import { TodoDialogHost } from '../todos/dialogs/TodoDialogHost';
import { LongWorkNotices } from '../ui/notify/LongWorkNotices';
import { PieceBoundary } from '../ui/PieceBoundary';
import { lazily } from '../utils/lazily';
import { DatabaseWaitWindow } from './DatabaseWaitWindow';
import { FocusCompanion } from './FocusCompanion';
import { firstWords } from './firstWords';
import { isDesktopCard, type WindowStart } from './readWindowStart';
import { StandaloneProvider } from './StandaloneProvider';
import { FailureScreen, LoadingScreen } from './screens';
import { TodoReminderCard } from './TodoReminderCard';
import { useWindowStart } from './useWindowStart';

/**
 * Read once when the module loads; later changes of the address aren't seen.
 */
const query = new URLSearchParams(location.search);
const TodoWindow = lazily(() => import('./TodoWindow'), 'TodoWindow');
const WidgetWindow = lazily(() => import('./cards/WidgetWindow'), 'WidgetWindow');
const HomeCardWindow = lazily(
  () => import('./cards/HomeCardWindow'),
  'HomeCardWindow',
  async () => {
    // The notes are started but not waited for, while the home data below are awaited.
    void useStore.getState().loadNotes();
    await (await import('../home/askForHomeData')).askForHomeData();
  },
);
const ExternalFileWindow = lazily(() => import('./externalFile/ExternalFileWindow'), 'ExternalFileWindow');
/**
 * Named so that the early call below and the lazy component ask for the same module; the second
 * import gets the one already under way.
 */
const loadNoteWindow = () => import('./NoteWindow');
const NoteWindow = lazily(loadNoteWindow, 'NoteWindow');
if (firstWords) {
  void loadNoteWindow(); // It comes while the window still waits for its settings.
  void import('../richtext/WYSIWYGEditor'); // Else it would be asked for only once the rest of the window is drawn.
  // The address holds text, so a noteId of "12" becomes 12. Without the parameter, null becomes 0.
  expectEarlyWords(Number(query.get('noteId')), firstWords);
}

/** Shows what the window was opened for. */
export function StandaloneWindow() {
  const state = useWindowStart();
  // For a desktop card this is false, so nothing is drawn while its start or its code is loading.
  // Other windows show the same screen in both waits, without a gap between them.
  const loadingScreen = !isDesktopCard(query) && <LoadingScreen />;
  return (
    <Box sx={{ height: '100%', display: 'flex', flexDirection: 'column' }}>
      {state.phase === 'loading' && loadingScreen}
      {state.phase === 'failed' && (
        <>
          <TitleBar isStandalone />
          <FailureScreen title="加载失败" message={state.message} />
        </>
      )}
      {state.phase === 'ready' && (
        <>
          <PieceBoundary fallback={loadingScreen}>
            <Content start={state.start} />
          </PieceBoundary>
          <PieceBoundary>
            <Extras windowType={state.start.windowType} />
          </PieceBoundary>
        </>
      )}
    </Box>
  );
}

function Content({ start }: { readonly start: WindowStart }) {
  switch (start.windowType) {
    case 'note':
      return <NoteWindow note={start.windowData} />;
    case 'todo':
      return <TodoWindow data={start.windowData} />;
    case 'focus':
      return <FocusCompanion initialData={start.windowData} />;
    case 'reminder':
      return <TodoReminderCard initialData={start.windowData} />;
    case 'widget': {
      // React takes a prop called key for itself and wouldn't hand it on, so it is split off here
      // and passed as cardKey. The provider still gets the whole object, whose identity stays the
      // same between renders.
      const { key, ...widget } = start.windowData;
      return (
        <StandaloneProvider windowType="widget" windowData={start.windowData}>
          <WidgetWindow {...widget} cardKey={key || widget.instanceId} />
        </StandaloneProvider>
      );
    }
    case 'home-card': {
      // Split off as for a widget. Here the fallback is built from the card: a cardId of "notes"
      // gives "home:notes".
      const { key, ...card } = start.windowData;
      return (
        <StandaloneProvider windowType="home-card" windowData={start.windowData}>
          <HomeCardWindow {...card} cardKey={key || `home:${card.cardId}`} />
        </StandaloneProvider>
      );
    }
    case 'external-file':
      return <ExternalFileWindow path={start.windowData.path} />;
    // This and the next kind share one component and differ in the reason alone; neither passes on
    // any data.
    case 'database-wait':
      return <DatabaseWaitWindow reason="databaseWait" />;
    case 'takeover-wait':
      return <DatabaseWaitWindow reason="takeoverWait" />;
  }
}

/**
 * The windows that get snow and the notices of long work. The dialog host below is there for every
 * type.
 */
const DECORATED: readonly WindowStart['windowType'][] = ['note', 'todo', 'external-file'];

function Extras({ windowType }: Pick<WindowStart, 'windowType'>) {
  const isChristmas = useStore((state) => state.christmasMode);
  const isDecorated = DECORATED.includes(windowType);
  // The snow has an inner boundary, apart from the notices and the dialogs.
  return (
    <>
      <PieceBoundary>{isChristmas && isDecorated && <LazyChristmasSnow />}</PieceBoundary>
      {isDecorated && <LongWorkNotices />}
      <TodoDialogHost />
    </>
  );
}
