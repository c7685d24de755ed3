// Runs the practice platform alone and says whom to sign in as. `--people 100000` makes a larger organisation.
import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { build } from 'vite';

await build({ configFile: 'vite.backend.config.ts', logLevel: 'warn' });
const platform = spawn(process.execPath, ['dist/platform.js', ...process.argv.slice(2)], {
  stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
});
platform.on('exit', code => process.exit(code ?? 0));
createInterface(platform.stdout).once('line', line => {
  const { accounts, bindingCodes, addresses } = JSON.parse(line);
  console.table(
    accounts.map(({ name, login, password, phone, enterprises }) => ({
      name,
      login,
      password,
      phone,
      enterprises: enterprises.map(enterprise => enterprise.name).join(', '),
    })),
  );
  console.log(`Organisation codes for "bind enterprise": ${bindingCodes.join(', ')}`);
  console.log(`Codes that go out by SMS: curl --json '["PHONE"]' ${addresses.control}/smsCode`);
});
