// The simulated phone is a browser. Expo replaces Node's `fetch` by its own, which answers nothing in tests.
if (globalThis.originalfetch) globalThis.fetch = globalThis.originalfetch;
