// A back end in a process of its own, signed in on a home folder, for a test that ends it suddenly.
import { openBackEnd } from './backEnd';

const [home, platform] = process.argv.slice(2);
const { appMgr, signIn } = openBackEnd(JSON.parse(platform), home);
await signIn();
while (!appMgr.socket?.isOpen) await new Promise(resolve => setTimeout(resolve, 10));
process.stdout.write('ready\n');
