/**
 * npm runs a script through a shell, and a signal that is meant for npm ends only the two of them: the script would
 * run on, alone. So it is told when its shell has gone.
 */
export function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return;
  const shell = process.ppid;
  const timer = setInterval(() => {
    if (process.ppid === shell) return;
    clearInterval(timer);
    process.kill(process.pid, 'SIGTERM');
  }, 500);
  timer.unref();
}
