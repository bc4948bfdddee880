/** A device that a network can see and that belongs to no network, or to another one. */
export type ConflictDevice = {
  deviceType: string;
  sn: string;
  mac?: string;
  /** The network that it belongs to; "0" or nothing: none. */
  networkId: string | number;
  networkName?: string;
  /** The cloud group of the network that it is to join; "0" or nothing while that network is being created. */
  toNetworkId?: string | number;
  softwareVersion?: string;
  productType?: string;
  /** Where it answers on site. */
  ip?: string;
};

export type ConflictCheckResult =
  | { status: 'NONEED' | 'ERROR'; msg: string }
  | { status: 'SUCCESS'; msg: ''; newDevList: ConflictDevice[]; confDevList: ConflictDevice[] };

export type ResolveResult = {
  status: 'SUCCESS' | 'ERROR';
  msg: string;
  /** Another password may be right. */
  wrongPassword?: boolean;
  /** The serial numbers of the devices that refused the password. */
  failDevices?: string;
  /** The serial numbers of the devices that have not joined, if others have. */
  left?: string[];
};

export const belongsToNone = (networkId: unknown): boolean => !networkId || `${networkId}` === '0';

/** A router of the command-line family. */
export const isRouter = ({ deviceType }: Pick<ConflictDevice, 'deviceType'>): boolean =>
  deviceType.replace('QK-', '').startsWith('KOV');

/**
 * Returns the result of a check that found these devices. Those that have to leave another network are in
 * `confDevList`. `nothingFound`: the text if there are none.
 */
export const checkResultOf = (devices: ConflictDevice[], nothingFound: string): ConflictCheckResult => {
  if (!devices.length) return { status: 'NONEED', msg: nothingFound };
  return {
    status: 'SUCCESS',
    msg: '',
    newDevList: devices.filter(({ networkId }) => belongsToNone(networkId)),
    confDevList: devices.filter(({ networkId }) => !belongsToNone(networkId)),
  };
};
