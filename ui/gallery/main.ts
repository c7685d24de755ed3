import '../../desktop/page/memory.fixture';

// Later than the line above: whatever a page loads finds its desktop in place.
await import('./Gallery');
