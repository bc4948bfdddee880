// Browsers bring their own source of randomness.
export {};
