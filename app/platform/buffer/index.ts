import { Buffer } from 'buffer';

// Libraries that were written for servers expect it under this name.
globalThis.Buffer ??= Buffer;
