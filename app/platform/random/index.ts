import { getRandomValues } from 'expo-crypto';

// The phone's script engine has no source of randomness of its own; ciphers ask for it under this name.
const scope = globalThis as unknown as { crypto?: { getRandomValues?: typeof getRandomValues } };
scope.crypto ??= {};
scope.crypto.getRandomValues ??= getRandomValues;
