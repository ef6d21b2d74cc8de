/*
 * Starts the AI and speech engines, then builds the chat service, the conversation sessions and
 * the automation scheduler, and puts them into the core's service table. The three are built in
 * that order because the sessions take the chat service and the scheduler's tasks run through the
 * sessions. It also gives the core its `stopAssistant`.
 */
import path from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { AIChatService } from '../../services/aichat';
import { AutomationScheduler } from '../../services/aichat/automation/AutomationScheduler';
import { ConversationSessions } from '../../services/aichat/sessions/ConversationSessions';
import { ReplyCopies } from '../../services/aichat/sessions/ReplyCopies';
import { getInstance as getLogger } from '../../services/LoggerService';
import type { ServiceTable } from '../../services/serviceTable';
import { UNSENT_FILES, UnsentWordsFile } from '../../services/unsentWords/UnsentWordsFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';
import { checkCanvas, checkWidget, readVisibleNote } from './pageChecks';
import { notifyOfTask, runScheduledTask } from './scheduledTasks';

/** A stopped turn is saved within moments, unless it hangs in something that knows no stop. */
const STOP_WAIT_MS = 3000;

/** Starts the engines, and once they have all succeeded or failed, the assistant. Nobody needs to wait for it. */
export async function startAssistant(core: Core): Promise<void> {
  // Since the caller may go on without waiting, a failure is logged here and not thrown on.
  try {
    await startEngines(core.services);
    getLogger().info('Main', '所有AI服务初始化完成');
    // Without a database manager the wiring is left out altogether, with no error.
    await core.services.dbManager?.whenWritable(() => wireAssistant(core));
  } catch (error) {
    getLogger().error('Main', 'AI assistant wiring failed', error);
  }
}

async function startEngines({ aiService, sttService }: ServiceTable): Promise<void> {
  // Each engine logs its own failure, so one that fails doesn't keep the other or the assistant
  // from starting. An absent service counts as settled at once.
  await Promise.allSettled([
    aiService?.initialize().catch((error) => getLogger().error('Main', 'AI service init failed', error)),
    sttService?.initialize().catch((error) => getLogger().error('Main', 'STT service init failed', error)),
  ]);
}

function wireAssistant(core: Core): void {
  const { services, shell, mainWindow } = core;
  const { aiService, noteDAO, todoDAO, conversationService } = services;
  // When one of these is missing, nothing below happens, and `core.stopAssistant` stays as it was.
  if (!aiService || !noteDAO || !todoDAO || !conversationService) return;
  const logger = getLogger();
  const broadcast = createBroadcast(shell);

  const aiChatService = new AIChatService(aiService, noteDAO, todoDAO, services, logger);
  aiChatService.setTodosChangedListener(() => broadcast('todo:changed', undefined));
  aiChatService.setNotesChangedListener((notes) => broadcast('ai:notes-changed', notes));
  // The window is looked up at each request, not once here, because the main window can be closed
  // or created anew in the meantime.
  aiChatService.setCanvasChecker((request) => checkCanvas(mainWindow.current, request));
  aiChatService.setWidgetChecker((request) => checkWidget(mainWindow.current, request));
  aiChatService.setCurrentNoteGetter(() => readVisibleNote(mainWindow.current, noteDAO));

  const { dao } = conversationService;
  const copies = new ReplyCopies(new UnsentWordsFile(path.join(getUserDataPath(), UNSENT_FILES.replies)));
  const sessions = new ConversationSessions({ dao, aiChatService, aiService, broadcast, copies, logger });
  const scheduler = new AutomationScheduler({
    settingDAO: aiService.settingDAO,
    runTask: (task) => runScheduledTask(task, aiService, sessions),
    notify: (task, outcome) => notifyOfTask(task, outcome, core),
    logger,
  });
  // Handed over afterwards, since the scheduler needs the sessions, and these need the chat
  // service.
  aiChatService.setAutomationScheduler(scheduler);

  services.aiChatService = aiChatService;
  services.conversationSessions = sessions;
  services.automationScheduler = scheduler;
  core.stopAssistant = async () => {
    scheduler.stop();
    // Ends with whichever comes first, the cancelling or the 3 seconds. With `ref: false` the
    // timer doesn't keep the process alive once the turns have ended sooner.
    await Promise.race([sessions.cancelAll(), delay(STOP_WAIT_MS, undefined, { ref: false })]);
  };
  // Comes after the table is filled, so that a task which starts at once finds the services there.
  scheduler.start();
  sessions.settleInterrupted();
}
