import { cleanup, configure } from '@testing-library/react';
import { afterEach } from 'vitest';

/** How long tests of pages wait for what they look for: other tests may keep the machine busy for seconds. */
configure({ asyncUtilTimeout: 50_000 });

/** What is still shown after a test would be drawn when its document has gone. */
afterEach(cleanup);
