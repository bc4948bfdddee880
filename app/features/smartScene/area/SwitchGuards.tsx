import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { appEvents } from '#/core/events';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { switchGuardsKey } from '#/model/readKeys';
import { hasSwitches } from '#/model/scene/smart/getSmartSceneLineNetList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneNetSnoopingAndLoopStatus } from '#/services/cloud/smartScenePorts';

const readGuards = async (network: NetworkRecord) => {
  const { data } = await atCloud(network, getSmartSceneNetSnoopingAndLoopStatus);
  if (!data) throw new Error();
  return data;
};

/**
 * Shows whether the switches protect the network against loops and against foreign DHCP servers. A press opens the tool
 * for that. Protections that the switches don't have are left out.
 */
export function SwitchGuards({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const { data, error, refetch } = useRead(switchGuardsKey(network), () => readGuards(network));
  const knownState = error ? undefined : data;
  // If the state can't be read, the tools for it are still offered.
  const isSupportedByDefault = hasSwitches(network);
  /**
   * The protections that the network's switches have, and whether each is on. `isOn` is undefined if that is unknown.
   */
  const guards = [
    {
      key: 'loopState',
      icon: 'sync-alert',
      title: t('toolkit.loopState'),
      isSupported: knownState?.isSupportLoopProtect ?? isSupportedByDefault,
      isOn: knownState?.loopProtectEnable,
    },
    {
      key: 'dhcp_snooping',
      icon: 'shield-key',
      title: t('NetDevDhcpSnooping.title'),
      isSupported: knownState?.isSupportDhcpsnooping ?? isSupportedByDefault,
      isOn: knownState?.dhcpsnoopingEnable,
    },
  ].filter(({ isSupported }) => isSupported);
  if (!guards.length) return null;
  const open = (key: string) => appEvents.emit('listenDoToolbox', { key, updateFunc: () => void refetch() });
  return (
    <Rows title={t('NetSceneSmart.applications')}>
      {guards.map(({ key, icon, title, isOn }) => (
        <Row
          key={key}
          icon={icon}
          title={title}
          // If the state can't be read, show neither on nor off.
          value={isOn === undefined ? undefined : t(`pageSceneConfig.${isOn ? 'opened' : 'notOpened'}`)}
          onPress={() => open(key)}
        />
      ))}
    </Rows>
  );
}
