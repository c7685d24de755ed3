import { type ChildProcess, spawn } from 'node:child_process';
import type { Readable } from 'node:stream';

/** Starts a program that writes where it can be reached into file descriptor 3. */
async function startServer(command: string, args: string[]) {
  const server = spawn(command, args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
  const answer = await new Promise<string>((resolve, reject) => {
    server.on('error', reject);
    server.on('exit', code => reject(new Error(`${command} ended with ${code}`)));
    (server.stdio[3] as Readable).once('data', data => resolve(String(data).trim()));
  });
  return { server, answer };
}

/** Ends programs in this order, each before the next. */
async function stop(...programs: ChildProcess[]) {
  for (const program of programs) {
    if (program.exitCode !== null || program.signalCode !== null) continue;
    const ended = new Promise(resolve => program.once('exit', resolve));
    program.kill();
    await ended;
  }
}

/** A display of its own with a window manager, for programs started with `env`. */
export async function startDisplay({ width = 1600, height = 1000 } = {}) {
  const screen = `${width}x${height}x24`;
  const { server, answer } = await startServer('Xvfb', [
    ...['-displayfd', '3', '-screen', '0', screen],
    ...['-nolisten', 'tcp', '-noreset'],
  ]);
  const env = { DISPLAY: `:${answer}` };
  const manager = spawn('openbox', ['--sm-disable'], { stdio: 'ignore', env: { ...process.env, ...env } });
  return { env, stop: () => stop(manager, server) };
}

/** A message bus of its own, as a desktop session has one. */
export async function startBus() {
  const { server, answer } = await startServer('dbus-daemon', ['--session', '--nofork', '--print-address=3']);
  return { env: { DBUS_SESSION_BUS_ADDRESS: answer }, stop: () => stop(server) };
}
