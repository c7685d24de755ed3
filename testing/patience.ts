import { configure } from '@testing-library/dom';

/** How long tests of pages wait for what they look for: other tests may keep the machine busy for seconds. */
configure({ asyncUtilTimeout: 50_000 });
