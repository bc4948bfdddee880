import type { Subscription } from '../subscription';

export type LiveViewEvent = { type: string; roomId: string };

export type LiveView = {
  /** Not every build for phones has it. */
  isBuiltIn(): boolean;
  /** Opens the native live view; `record` is JSON text. */
  start(activity: string, record: string): Promise<void>;
  addLiveViewListener(listener: (event: LiveViewEvent) => void): Subscription;
};
