import type { Subscription } from '../subscription';

export type Connection = {
  type: 'wifi' | 'cellular' | 'other' | 'none';
  isConnected: boolean;
  /** The user pays for what is transferred. */
  isConnectionExpensive: boolean;
};

export type Reachability = {
  getConnection(): Promise<Connection>;
  /** There is no connection whatsoever, and nothing can go out. */
  isDisconnected(): Promise<boolean>;
  addConnectionListener(listener: (connection: Connection) => void): Subscription;
};
