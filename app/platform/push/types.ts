import type { Subscription } from '../subscription';

/** `extras` is what the sender attached. */
export type NotificationEvent = { type: 'arrived' | 'opened'; extras: Record<string, unknown> };
export type TagAliasResult = { code: number; sequence: number; tags?: string[]; alias?: string };
/** The extras as JSON text. */
export type ExtraEvent = { extra?: string };

export type Push = {
  /** Starts the push service; once in a run, before anything else. */
  init(): void;
  enableCrashLog(): void;
  getRegistrationID(): Promise<string>;
  addTags(request: { sequence: number; tags: string[] }): void;
  setTags(request: { sequence: number; tags: string[] }): void;
  setAlias(request: { sequence: number; alias: string }): void;
  deleteAlias(request: { sequence: number }): void;
  setBadge(request: { badge: number; appBadge: number }): void;
  addNotificationListener(listener: (event: NotificationEvent) => void): Subscription;
  addTagAliasListener(listener: (result: TagAliasResult) => void): Subscription;
  /** Only on Android: a message for the application itself. */
  addPushMessageListener(listener: (event: ExtraEvent) => void): Subscription;
  /** Only on Android: a link that opened the application. */
  addDeepLinkListener(listener: (event: ExtraEvent) => void): Subscription;
};
