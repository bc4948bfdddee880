// The simulated phone is a browser. What stands for its `fetch` in tests answers nothing, and Node's own is put aside.
if (globalThis.originalfetch) globalThis.fetch = globalThis.originalfetch;
