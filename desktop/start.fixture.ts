import { appendFileSync, readFileSync } from 'node:fs';
import { relaunch, takeSingleStart } from './start';

// Started once by the test. With a journal it starts itself a second time, without one it is slow to end.
const [home = '', journal] = process.argv.slice(2);
const giveWay = await takeSingleStart(home, [], () => {});
process.once('SIGTERM', () => {
  giveWay?.();
  setTimeout(() => process.exit(), 12_000); // longer than any program takes to begin
});
if (journal) appendFileSync(journal, `${Boolean(giveWay)} `);
process.stdout.write('ready\n');
if (journal && readFileSync(journal, 'utf8') === 'true ') relaunch();
else if (!journal) setInterval(() => {}, 1000);
