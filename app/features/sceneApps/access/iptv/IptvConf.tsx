import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { iptvKey } from '#/model/readKeys';
import { isLedByRouter } from '#/model/scene/config/getNetworkType';
import { lanNumbers } from '#/model/scene/config/lanNumbers';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getGwPortStatus } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { useProgram } from '../../useProgram';
import { useSwitchOff } from '../../useSwitchOff';
import { endTelevision } from './endTelevision';

type Iptv = Awaited<ReturnType<typeof getSmartSceneIptvInfo>>;

/** Lists the gateway's ports that lead to the provider's box. */
function TvPorts({ network, iptv }: { network: NetworkRecord; iptv: Iptv }) {
  const sn = gatewaySnOf(network);
  const { data, error } = useRead(['gateway ports', sn], () => callInTenant(network, () => getGwPortStatus(sn)));
  const numbers = lanNumbers(data?.data?.data);
  const marks = iptv.devSelected.flatMap(({ vuPorts = [] }) => vuPorts);
  const names = numbers.filter((_, index) => marks[index] === 1).map((number) => `LAN${number}`);
  return <Row title={I18n.t('sceneApply.iptvPort')} value={error ? I18n.t('common.unknow') : listed(names) || '--'} />;
}

/**
 * Shows which ports or switches television uses, and its VLAN. The user can change these settings, or end television.
 */
export default function IptvConf({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const queryKey = iptvKey(network);
  const query = useProgram(network, queryKey, {
    read: () => getSmartSceneIptvInfo(network, fromNimbo),
    isInUse: ({ isOpen }) => isOpen,
  });
  const { isEnding, switchProps } = useSwitchOff({
    network,
    fromNimbo,
    queryKey,
    title: t('sceneApply.closeIptvTitle'),
    message: t('sceneApply.closeIptvText'),
    endProgram: () => endTelevision(network),
  });
  // Without a gateway, whole switches carry television.
  const usesGatewayPorts = !isLedByRouter(network);
  return (
    <Reading query={query} loading={<Skeleton kind="block" />} failure={t('sceneApply.iptvNotRead')}>
      {(iptv) => (
        <Rows>
          <SwitchRow title={t('sceneApply.iptvPlan')} {...switchProps} />
          {usesGatewayPorts ? (
            <>
              <TvPorts network={network} iptv={iptv} />
              <Row title={t('sceneApply.iptvPoints')} value={iptv.kivSelected.length} />
            </>
          ) : (
            <Row title={t('sceneApply.iptvSwitches')} value={iptv.devSelected.length} />
          )}
          <Row title="VLAN" value={iptv.vlan} />
          <Row
            icon="bianji"
            iconColor={Colors.primary5}
            title={t('sceneApply.changeIptv')}
            disabled={isEnding}
            onPress={() => navigate('SmartSceneIPTV', { network, fromNimbo, initialData: iptv })}
          />
        </Rows>
      )}
    </Reading>
  );
}
