export type Attributes = Record<string, unknown>;

export type Analytics = {
  track(event: string, attributes: Attributes): void;
  startTimed(event: string): void;
  endTimed(event: string, attributes: Attributes): void;
  identify(userId: string, properties: Attributes): void;
};
