import { factsOf } from './drives';
import { end, takeSingleStart } from './start';

// Started by the test: ends while a question to a drive waits for its answer.
const [home = '', path = ''] = process.argv.slice(2);
const giveWay = await takeSingleStart(home, [], () => {});
giveWay?.();
factsOf(path).catch(() => {});
process.stdout.write('ready\n');
setTimeout(end, 500);
