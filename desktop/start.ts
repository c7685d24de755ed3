import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, realpathSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { text } from 'node:stream/consumers';

/** A name that one process at a time can hold, that leaves nothing behind, and that differs for every home folder. */
function lockName(home: string) {
  mkdirSync(home, { recursive: true, mode: 0o700 });
  return `\0tessaly-${createHash('sha256').update(realpathSync(home)).digest('hex')}`;
}

/** False: the program already runs on this home folder and has been given our arguments. */
export function takeSingleStart(home: string, args: string[], onLaterStart: (args: string[]) => void) {
  const name = lockName(home);
  return new Promise<boolean>((resolve, reject) => {
    // Anybody on this machine can connect: what arrives counts no more than a clicked link.
    const server = createServer(async socket => {
      const later: unknown = await text(socket)
        .then(JSON.parse)
        .catch(() => undefined);
      if (Array.isArray(later) && later.every(arg => typeof arg === 'string')) onLaterStart(later);
    });
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code !== 'EADDRINUSE') return reject(error);
      connect(name)
        .on('error', reject)
        .end(JSON.stringify(args), () => resolve(false));
    });
    server.listen(name, () => {
      server.unref();
      resolve(true);
    });
  });
}

/** Ends this process at once and starts the program again when it has gone. */
export function relaunch(): never {
  // The shell's input ends with this process; only then does it become the new one.
  const again = [process.execPath, ...process.execArgv, ...process.argv.slice(1)];
  spawn('/bin/sh', ['-c', 'read -r _; exec "$@" </dev/null', 'relaunch', ...again], {
    stdio: ['pipe', 'inherit', 'inherit'],
  });
  process.exit();
}
