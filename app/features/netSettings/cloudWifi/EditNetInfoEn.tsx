/*
 * Reads the guests' page of a template's SSID and shows the form only once that has succeeded;
 * until then, `Waiting` takes its place. The form gets a `savePortal` that writes this page after
 * each save of the SSID.
 */
import { useHeader } from '#/components/header/useHeader';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { readGuestPage, saveGuestPage } from '#/model/settings/guestPage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { CloudWifiForm } from './CloudWifiForm';

/** An SSID of a template. Saving it also updates the page that its guests see. */
export default function EditNetInfoEn({ route }: ScreenProps<'EditNetInfoEn'>) {
  const { network, ssid } = route.params;
  // If that page can't be read, the user learns it before changing anything.
  const query = useRead(['portalOf', network.lnid, ssid?.wlanId ?? 'new', route.key], async () =>
    ssid ? readGuestPage(network, Number(ssid.wlanId)) : {},
  );
  // The data itself isn't used, it only lets the form appear. For a new SSID nothing is read, and
  // the empty object counts as an answer because it is truthy.
  if (!query.data) return <Waiting network={network} query={query} />;
  return (
    <CloudWifiForm
      {...route.params}
      route={route}
      savePortal={(wlanId, ssidName) => saveGuestPage(network, wlanId, ssidName, !ssid)}
    />
  );
}

type WaitingProps = { network: NetworkRecord; query: Parameters<typeof Reading<object>>[0]['query'] };

/**
 * Renders nothing for an answer, since the form then replaces this whole screen.
 */
function Waiting({ network, query }: WaitingProps) {
  useHeader({ title: I18n.t('WifiSettingIntl.editTitle'), subtitle: network.networkName });
  return (
    <Screen>
      <Reading query={query} failure={I18n.t('WifiSettingIntl.ssidDetailFailed')}>
        {() => null}
      </Reading>
    </Screen>
  );
}
