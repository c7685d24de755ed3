import { type ChildProcess, spawn } from 'node:child_process';
import type { Readable } from 'node:stream';

/** Starts a program that writes its address to file descriptor 3, and answers the address. */
async function startServer(command: string, args: string[], env = {}) {
  const server = spawn(command, args, {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    env: { ...process.env, ...env },
  });
  const answer = await new Promise<string>((resolve, reject) => {
    server.on('error', reject);
    server.on('exit', code => reject(new Error(`${command} ended with ${code}`)));
    (server.stdio[3] as Readable).once('data', data => resolve(String(data).trim()));
  });
  return { server, answer };
}

/** Ends the programs one after the other. */
async function stop(...programs: ChildProcess[]) {
  for (const program of programs) {
    if (program.exitCode !== null || program.signalCode !== null) continue;
    const ended = new Promise(resolve => program.once('exit', resolve));
    program.kill();
    await ended;
  }
}

/** A separate display with a window manager, for programs that are started with `env`. */
export async function startDisplay({
  width = 1600,
  height = 1000,
  manager = ['openbox', '--sm-disable'],
  /** The environment of the desktop session that the window manager belongs to. */
  session = {},
} = {}) {
  const screen = `${width}x${height}x24`;
  const { server, answer } = await startServer('Xvfb', [
    ...['-displayfd', '3', '-screen', '0', screen],
    ...['-nolisten', 'tcp', '-noreset'],
  ]);
  const env = { DISPLAY: `:${answer}` };
  const [program, ...args] = manager;
  const running = spawn(program, args, { stdio: 'ignore', env: { ...process.env, ...session, ...env } });
  return { env, stop: () => stop(running, server) };
}

/** Runs work in this process on a display of its own. */
export async function onDisplay<Answer>(work: () => Promise<Answer>) {
  const display = await startDisplay();
  const usual = process.env.DISPLAY;
  Object.assign(process.env, display.env);
  const answer = await work();
  await display.stop();
  process.env.DISPLAY = usual ?? '';
  return answer;
}

/** A message bus of its own, as a desktop session has one. */
export async function startBus(env = {}) {
  const { server, answer } = await startServer('dbus-daemon', ['--session', '--nofork', '--print-address=3'], env);
  return { env: { DBUS_SESSION_BUS_ADDRESS: answer }, stop: () => stop(server) };
}
