import type { NetworkRecord } from './NetworkRecord';

/** What the screens of a network are opened with. */
export type NetworkParams = {
  network: NetworkRecord;
  /** The phone reaches the network through the cloud, not on site. */
  fromNimbo?: boolean;
};

/** A network, and the way to it. */
export type NetworkTarget = Required<NetworkParams>;
