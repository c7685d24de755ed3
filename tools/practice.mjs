// Starts the built practice platform in another process, and answers its addresses and accounts.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';

/** The ports are always the same, so that a client that was signed in finds its servers again. */
export async function startPractice(args = []) {
  const child = spawn(process.execPath, ['dist/platform.js', '--port', '47100', ...args], {
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  });
  const [line] = await Promise.race([
    once(createInterface(child.stdout), 'line'),
    once(child, 'exit').then(() => {
      throw new Error('the practice platform did not start');
    }),
  ]);
  return { child, facts: JSON.parse(line) };
}

export function printAccounts({ accounts, bindingCodes, links, addresses }) {
  console.table(accounts.map(({ name, login, password, phone, note }) => ({ name, login, password, phone, note })));
  console.log(`Organisation codes for "bind enterprise": ${bindingCodes.join(', ')}`);
  console.log(`Codes that go out by SMS: curl --json '["PHONE"]' ${addresses.control}/smsCode`);
  for (const [text, link] of Object.entries(links)) console.log(`A link from outside to ${text}: ${link}`);
  console.log(`All that the platform does on request: curl ${addresses.control}`);
}
