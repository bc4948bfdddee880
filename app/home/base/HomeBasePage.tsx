import { type ReactNode, useState } from 'react';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { homeBaseKey, homeKey, useHomeState } from '../project/homes/useHomeState';
import { FeedbackLine } from '../shared/FeedbackLine';
import { LookOnly } from '../shared/LookOnly';
import { RouterNotice } from '../shared/RouterNotice';
import { lacksMain, requireOnlineRouter, routerTroubleOf } from '../shared/routerTrouble';
import { useHomeWifi } from '../shared/useHomeWifi';
import { PowerCard } from './PowerCard';
import { RouterTools } from './RouterTools';
import { readWanType } from './readWanType';
import { WifiCard } from './WifiCard';

/** Opens the home's only router, or else the list of its routers. */
const openDevices = (network: NetworkRecord) => {
  const { deviceList = [] } = network;
  const [item] = deviceList;
  const target = { network, fromNimbo: true, localOnly: false };
  if (item && deviceList.length === 1) navigate('WimDetailInfo', { ...target, item, index: item.serialNumber });
  else navigate('NetDevInfo', { ...target, info: {}, PanRes: false });
};

/**
 * Shows the family's Wi-Fi, how strongly it transmits, the home's type of Internet access and its routers, with tools
 * such as a restart.
 */
export function HomeBasePage({ network, top }: { network: NetworkRecord; top: ReactNode }) {
  const t = I18n.t;
  const { lnid, totalCount = 0 } = network;
  const { error } = useHomeState(network);
  const wifi = useHomeWifi(network);
  // Without any Wi-Fis, their card shows the error itself.
  const refreshError = error ?? (wifi.groups && wifi.error);
  const trouble = routerTroubleOf(network);
  const hasRouter = !lacksMain(network);
  const [isRefreshing, setRefreshing] = useState(false);
  // With `trouble` in the key, a router is asked again when it is back.
  const wanQuery = useRead(homeBaseKey({ lnid }, 'wan', trouble ?? ''), () => readWanType(network));
  const refresh = async () => {
    setRefreshing(true);
    const keys = [homeBaseKey({ lnid }), wifiKey({ lnid }), homeKey(network, 'state')];
    await Promise.all(keys.map((queryKey) => queryClient.refetchQueries({ queryKey })));
    setRefreshing(false);
  };
  /**
   * Opens the settings of the Internet access, through the cloud or on site, or tells the user why they can't be
   * changed.
   */
  const openInternetSettings = async () => {
    // If the provider has cut off the router, its new account can only be sent over its own Wi-Fi.
    const isCutOff = totalCount > 0 && !!(trouble || error) && network.privilegeMode !== 'READ';
    if (isCutOff && !(await mayUseWifi())) return;
    const isOnSite = isCutOff && (await checkWifiConnect(network.ssidList, network.mainSsid)).success;
    if (!isOnSite && !requireOnlineRouter(network)) return;
    trackEvent(eventRecords.evClickBackWanConfig, undefined, { network });
    navigate('EditNetAccount', { network, fromNimbo: !isOnSite });
  };
  return (
    <Screen top={top} refreshing={isRefreshing} onRefresh={refresh}>
      <LookOnly network={network} />
      {refreshError ? <StaleNotice error={refreshError} onRetry={refresh} /> : null}
      {error ? null : <RouterNotice network={network} />}
      {hasRouter ? (
        <>
          <WifiCard network={network} />
          <PowerCard network={network} />
        </>
      ) : null}
      <Rows>
        <Row
          title={t('baseScene.networkType')}
          value={wanQuery.data ? t(wanQuery.data.name) : '--'}
          onPress={() => void openInternetSettings()}
        />
        <Row
          title={t('baseScene.router')}
          value={`${totalCount} ${t('baseScene.routerUnit')}`.trim()}
          onPress={() => requireOnlineRouter(network) && openDevices(network)}
        />
      </Rows>
      <RouterTools network={network} />
      <FeedbackLine text={t('baseScene.feedbackTips')} source="上网" />
    </Screen>
  );
}
