import { Buffer } from 'buffer';

// Libraries that were written for servers look for it under this name.
globalThis.Buffer ??= Buffer;
