import '../../desktop/page/memory.fixture';

// Imported after the line above, so that everything the page loads finds its desktop.
await import('./Gallery');
