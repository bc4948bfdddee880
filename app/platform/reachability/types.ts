import type { Subscription } from '../subscription';

export type Connection = {
  type: 'wifi' | 'cellular' | 'other' | 'none';
  isConnected: boolean;
  /** The user pays for what is transferred. */
  isConnectionExpensive: boolean;
};

export type Reachability = {
  getConnection(): Promise<Connection>;
  /** Returns whether there is no connection at all. */
  isDisconnected(): Promise<boolean>;
  addConnectionListener(listener: (connection: Connection) => void): Subscription;
};
