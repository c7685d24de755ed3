import { appendFileSync, readFileSync } from 'node:fs';
import { relaunch, takeSingleStart } from './start';

// Started once by the test, and a second time by itself.
const [home = '', journal = ''] = process.argv.slice(2);
const isFirst = await takeSingleStart(home, [], () => {});
appendFileSync(journal, `${isFirst} `);
process.stdout.write('ready\n');
if (readFileSync(journal, 'utf8') === 'true ') relaunch();
