import { getRandomValues } from 'expo-crypto';

// The phone's JavaScript engine has no source of randomness. The ciphers expect it under this name.
const scope = globalThis as unknown as { crypto?: { getRandomValues?: typeof getRandomValues } };
scope.crypto ??= {};
scope.crypto.getRandomValues ??= getRandomValues;
