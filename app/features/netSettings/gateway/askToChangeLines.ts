import { ask } from '#/components/overlay/ask';
import { I18n } from '#/core/text/I18n';
import { atGateway } from '#/model/onSite/deviceSession';
import { IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { readVlanPools } from '#/model/scene/smart/asking';
import { vlanRecordName } from '#/model/scene/smart/vlanRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { lossesOf, readPortsInCloud, readPortsOnSite, usedByLines } from '#/model/wan/nextPorts';

/**
 * Returns warnings of LAN ports that become Internet lines. Empty if the gateway doesn't answer. `lines`: how many it
 * gets.
 */
export const readPortWarnings = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  lines: number,
): Promise<string[]> => {
  const reading = fromNimbo ? readPortsInCloud(network) : atGateway(network, readPortsOnSite);
  const ports = usedByLines(await reading.catch(() => []), lines);
  const vlans = ports.some(({ vlan }) => vlan) ? await readVlanPools(network, true).catch(() => []) : [];
  return lossesOf(ports, (vlan) => {
    const name = vlanRecordName(vlans, vlan, `VLAN ${vlan}`);
    return name === IPTV_NAME ? I18n.t('sceneApply.iptvPlan') : name;
  });
};

/** Asks before a risk: through the cloud, a wrong line can't be corrected from there. `warnings`: further risks. */
export const askToChangeLines = (fromNimbo: boolean, change: () => void, warnings: string[] = []): void => {
  const risks = [...warnings, ...(fromNimbo ? [I18n.t('createNet.changeLineTip')] : [])];
  if (!risks.length) {
    change();
    return;
  }
  ask({
    title: I18n.t('createNet.changeLine'),
    message: risks.join('\n\n'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('createNet.changeIt'), onPress: change },
    ],
  });
};
