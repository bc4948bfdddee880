import type { SwitchPort } from '#/services/switch/SwitchPort';

// What a port says of itself in words.

/** Unless it says that it is switched off. */
export const isSwitchedOn = ({ enable }: Pick<SwitchPort, 'enable'>): boolean => enable !== 'false';

/** Such a port has an address of its own in place of VLANs. */
export const isLayer3Port = ({ switchPortEnable }: Pick<SwitchPort, 'switchPortEnable'>): boolean =>
  switchPortEnable === 'false';

export const isLinked = ({ status }: { status?: string }): boolean => status === 'Up';

/** It lets several VLANs through. */
export const isTrunk = ({ type }: Pick<SwitchPort, 'type'>): boolean => type === 'Trunk';

/** It can supply power. */
export const hasPower = ({ poeStatus }: Pick<SwitchPort, 'poeStatus'>): boolean =>
  !!poeStatus && poeStatus !== 'Unsupport';

/** It is told to, whether anything takes it or not. */
export const isPowerOn = ({ poeAdminStatus }: Pick<SwitchPort, 'poeAdminStatus'>): boolean => poeAdminStatus === 'On';
