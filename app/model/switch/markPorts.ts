import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { getPortLinkType, setPortLinkType } from '#/services/switch/cloud/ports';
import type { SwitchTarget } from './SwitchTarget';

/**
 * Notes in the cloud which kind of device is behind some ports of a switch. An empty `deviceType` removes the notes.
 */
export const markPorts = async (
  { network, item: { serialNumber: sn } }: Pick<SwitchTarget, 'network' | 'item'>,
  aliases: string[],
  deviceType: string,
): Promise<void> => {
  const isMarked = async () => {
    const { data = [] } = await atCloud(network, () => getPortLinkType(sn));
    return aliases.every((alias) => {
      const mark = data.find((otherMark) => otherMark.alias === alias);
      // A kind that the cloud has only recognised still has to be confirmed.
      return deviceType ? mark?.deviceType === deviceType && !mark.needToCheck : !mark?.typeManual;
    });
  };
  const portMarkList = aliases.map((alias) => ({ alias, deviceType }));
  await changeAtCloud(network, () => setPortLinkType(sn, { portMarkList }), isMarked);
};
