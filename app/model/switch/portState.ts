import type { SwitchPort } from '#/services/switch/SwitchPort';

// A port's state comes as texts.

/** A port without the field is on. */
export const isSwitchedOn = ({ enable }: Pick<SwitchPort, 'enable'>): boolean => enable !== 'false';

/** A layer 3 port has an address of its own in place of VLANs. */
export const isLayer3Port = ({ switchPortEnable }: Pick<SwitchPort, 'switchPortEnable'>): boolean =>
  switchPortEnable === 'false';

/** A port with two media, copper and fibre, is listed once for each. Returns whether this medium is the one in use. */
export const isMediumInUse = ({
  media_flag,
  media_type,
  media_type_real,
}: Pick<SwitchPort, 'media_flag' | 'media_type' | 'media_type_real'>): boolean =>
  media_flag !== 1 || media_type === media_type_real;

export const isLinked = ({ status }: { status?: string }): boolean => status === 'Up';

/** It lets several VLANs through. */
export const isTrunk = ({ type }: Pick<SwitchPort, 'type'>): boolean => type === 'Trunk';

/** It can supply power. */
export const hasPower = ({ poeStatus }: Pick<SwitchPort, 'poeStatus'>): boolean =>
  !!poeStatus && poeStatus !== 'Unsupport';

/** Whether the port is set to supply power, even if no device takes it. */
export const isPowerOn = ({ poeAdminStatus }: Pick<SwitchPort, 'poeAdminStatus'>): boolean => poeAdminStatus === 'On';
