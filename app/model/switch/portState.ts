import type { SwitchPort } from '#/services/switch/SwitchPort';

// What a port says of itself in words.

/** Unless it says that it is switched off. */
export const isSwitchedOn = ({ enable }: Pick<SwitchPort, 'enable'>): boolean => enable !== 'false';

/** Such a port has an address of its own in place of VLANs. */
export const isLayer3Port = ({ switchPortEnable }: Pick<SwitchPort, 'switchPortEnable'>): boolean =>
  switchPortEnable === 'false';

export const isLinked = ({ status }: Pick<SwitchPort, 'status'>): boolean => status === 'Up';
