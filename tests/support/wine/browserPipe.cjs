// Takes the browser's place under Wine: its flags, then its debugging pipe, go to the browser of Linux.
const net = require('node:net');

const [, , flags = ''] = process.argv;
const socket = net.connect(Number(process.env.BROWSER_PORT), '127.0.0.1').on('close', () => process.exit());
socket.write(`${flags}\n`);
if (flags.includes('--remote-debugging-pipe')) {
  new net.Socket({ fd: 3, readable: true, writable: false }).pipe(socket);
  socket.pipe(new net.Socket({ fd: 4, readable: false, writable: true }));
} else socket.resume(); // a further start, which only opens a window
