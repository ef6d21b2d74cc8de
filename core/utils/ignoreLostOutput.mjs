// Loaded first in every process and thread. Standard output can be a file on a disk that is full, or a terminal that was
// closed. Without a listener the first message after that ends the process, and what was just typed goes with it.

for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {});
