import { createUuid } from '#/core/helpers/data';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { getSyncMsg } from './getSyncMsg';
import type { NetworkRecord } from './NetworkRecord';

/** The name that devices give their network when they leave the factory. */
const FACTORY_NAME = 'default';

/** Returns a new local network id at each call: a wizard has to keep its own between tries. */
export const createLnid = (serialNumber: string): string => `${serialNumber}-${createUuid(10, 36)}`;

/** Whether the name was never chosen, so that one has to be made. */
export const isDefaultNetworkName = (name: string | null | undefined): boolean =>
  !name?.trim() || name.trim().toLowerCase() === FACTORY_NAME;

export const genNetworkName = (): string => `Bokta${formatDateTime(new Date(), 'yyyyMMddhhmmss')}`;

export const getHomeNetworkName = (): string =>
  I18n.t('project.defaultName', { time: formatDateTime(new Date(), 'ddhhmm') });

/** Whether the cloud changed the network's name at its last push. */
export const isRenamedByNimbo = ({ cloudResetName, networkName }: NetworkRecord): boolean =>
  !!cloudResetName && cloudResetName === networkName;

/** Whether the network still has the name that the cloud gave it. */
export const isRenamedByNimbo2 = (
  status: string | undefined,
  cloudResetName: string | undefined,
  cloudName: string | undefined,
): boolean => status === 'SYNCOK' && !!cloudResetName && cloudResetName === cloudName;

/** Clears the cloud's message about the network's name, after the user has changed the name. */
export const setRenameMsg = (network: NetworkRecord): void => {
  network.syncErrorMsg = '';
  network.syncMsg = getSyncMsg(network);
};
