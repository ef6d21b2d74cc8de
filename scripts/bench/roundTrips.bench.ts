/*
 * Compares how many questions a second a page gets answered over the program's bridge and over a
 * plain WebSocket. The program's page asks the core for its platform; a page in a bare browser
 * sends a small message to an echo server, which runs in the process of the benchmark. Both ask
 * one question at a time, so the figure shows delay rather than throughput, and here a higher one
 * is better.
 */
import { createServer } from 'node:http';
import { WebSocketServer } from 'ws';
import type { AppBridge } from '../../common/bridge';
import { cleanUpOnce } from '../../tests/support/cleanUp';
import { findFreePort, listen } from '../../tests/support/freePort';
import { findWindowPage, startProgram } from '../../tests/support/program';
import { openBareBrowser } from './support/bareBrowser';
import { compare } from './support/compare';

const TRIPS = 5000;

/** A page asks and waits for the answer, again and again. */
compare('Round trips between page and core', {
  unit: 'a second',
  rounds: 5,
  prepare: async () => {
    const program = await startProgram();
    const port = await findFreePort();
    // The echo server gives the same page for every path, so the path makes no difference to what
    // is measured.
    openBareBrowser(`${await startEcho()}/w/`, port);
    const barePage = await findWindowPage(port);
    return {
      program: { name: 'bridge', measure: () => program.page.evaluate(askCore, TRIPS) },
      baseline: { name: 'bare WebSocket', measure: () => barePage.evaluate(askEcho, TRIPS) },
    };
  },
});

// The two functions run in the pages.

declare const appBridge: AppBridge;
declare const location: { readonly host: string };

/**
 * Playwright sends the function to the page as source, where this module's constants don't exist.
 * The number of trips therefore comes in as an argument.
 */
async function askCore(trips: number): Promise<number> {
  const start = performance.now();
  for (let trip = 0; trip < trips; trip++) await appBridge.system.getPlatform();
  // 5000 trips in 2000 ms make 2500 a second.
  return trips / ((performance.now() - start) / 1000);
}

async function askEcho(trips: number): Promise<number> {
  const socket = new WebSocket(`ws://${location.host}`);
  socket.binaryType = 'arraybuffer';
  // Sending before the socket is open would throw. The time to connect stays out of the figure.
  await new Promise((resolve) => socket.addEventListener('open', resolve));
  const message = new Uint8Array(40); // about what a question takes on the bridge

  const start = performance.now();
  for (let trip = 0; trip < trips; trip++) {
    // The listener is in place before the question goes out, and goes away after one answer, so
    // listeners don't pile up over the trips.
    const answer = new Promise((resolve) => socket.addEventListener('message', resolve, { once: true }));
    socket.send(message);
    await answer;
  }
  return trips / ((performance.now() - start) / 1000);
}

/** Serves an empty page and sends back whatever that page says. Answers its address. */
async function startEcho(): Promise<string> {
  const server = createServer((_request, response) => {
    response.setHeader('content-type', 'text/html').end('<!doctype html>');
  });
  // Shares the port of the HTTP server, which is why the page can reach it through its own
  // location.host.
  const sockets = new WebSocketServer({ server });
  sockets.on('connection', (socket) => socket.on('message', (message) => socket.send(message)));
  cleanUpOnce(async () => {
    // Closing the server only stops new connections; those still open have to be cut off by
    // themselves.
    for (const socket of sockets.clients) socket.terminate();
    server.close();
  });

  return listen(server);
}
