import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneAllFlowConfig } from '#/services/cloud/smartSceneFlow';
import type { Ssid } from '#/services/device/wireless';

type Props = { network: NetworkRecord; ssid: Ssid };

/** The limit that the project's page sets is one for addresses, and has the Wi-Fi's name. */
function OldLimitNotice({ network, ssid: { ssidName } }: Props) {
  const { data } = useRead(['speedLimits', network.lnid], () => atCloud(network, getSmartSceneAllFlowConfig));
  const isLimited = data?.flowIpPolicyList?.some(({ comment, isEnable }) => comment === ssidName && isEnable);
  return isLimited ? <Notice text={I18n.t('EditNetInfo.oldLimit')} /> : null;
}

/** For a Wi-Fi that gets another VLAN, or is new: what goes by the addresses of its clients. */
export const VlanNotices = ({ network, ssid }: Partial<Props> & Pick<Props, 'network'>) => (
  <>
    <BoundOnlyNotice network={network} />
    {ssid ? <OldLimitNotice network={network} ssid={ssid} /> : null}
  </>
);
