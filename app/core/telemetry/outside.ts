// biome-ignore lint/suspicious/noExplicitAny: each service answers in its own way
type Reply = Promise<any>;
type Post = (path: string, body: unknown, options: object, timeout: number, log: boolean) => Reply;

type OutsideFunctions = {
  nimboPost: Post;
  nimboPostIntl: Post;
  commonPost: (base: string, ...post: Parameters<Post>) => Reply;
  /** Returns a flat record of a network, for events. */
  buildNetworkRecord: (network: object) => Record<string, unknown>;
};

/** What telemetry uses of the layers above it. */
export const outside: Partial<OutsideFunctions> = {};

/** Called once at the start; until then nothing is sent. */
export const connectTelemetry = (services: OutsideFunctions) => Object.assign(outside, services);
