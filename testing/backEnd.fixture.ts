// Runs a signed-in back end in a process of its own, for tests that kill it.
import { openBackEnd } from './backEnd';

const [home, platform] = process.argv.slice(2);
const { linkManager, signIn } = openBackEnd(JSON.parse(platform), home);
await signIn();
while (!linkManager.socket?.isOpen) await new Promise(resolve => setTimeout(resolve, 10));
process.stdout.write('ready\n');
