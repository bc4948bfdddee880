import { useHeader } from '#/components/header/useHeader';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getWirelessPortalInfo, setWirelessPortalInfo } from '#/model/settings/portal';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { CloudWifiForm } from './CloudWifiForm';

/** Nobody has made a page for its guests. */
const NO_PORTAL = 1005;

/** An SSID of a template, which brings the page that its guests see along. */
export default function EditNetInfoEn({ route }: ScreenProps<'EditNetInfoEn'>) {
  const { network, ssid } = route.params;
  const read = useRead(['portalOf', network.lnid, ssid?.wlanId ?? 'new', route.key], async () => {
    if (!ssid) return {};
    const { success, code, msg, zonePo } = await getWirelessPortalInfo(network, Number(ssid.wlanId));
    if (!success && code !== NO_PORTAL) throw new Error(msg);
    return zonePo ?? {};
  });
  const { data: portal } = read;
  if (!portal) return <Waiting network={network} read={read} />;
  const savePortal = async (wlanId: number, ssidName: string) => {
    const settings = { ...portal, seamless: portal.seamless || undefined };
    const reply = await setWirelessPortalInfo(network, wlanId, ssidName, settings);
    if (reply?.success) return;
    throw new Error(I18n.t('WifiSettingIntl.portalNotSaved', { reason: reply?.msg ?? '' }).trim());
  };
  return <CloudWifiForm {...route.params} savePortal={savePortal} leave={() => back(route)} />;
}

type WaitingProps = { network: NetworkRecord; read: Parameters<typeof Reading<object>>[0]['read'] };

function Waiting({ network, read }: WaitingProps) {
  useHeader({ title: I18n.t('WifiSettingIntl.editTitle'), subtitle: network.networkName });
  return (
    <Screen>
      <Reading read={read} failure={I18n.t('WifiSettingIntl.ssidDetailFailed')}>
        {() => null}
      </Reading>
    </Screen>
  );
}
