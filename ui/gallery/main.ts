import '../../desktop/page/memory';

// Later than the line above: whatever a page loads finds its desktop in place.
await import('./Gallery');
