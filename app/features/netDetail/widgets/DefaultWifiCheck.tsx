import { useEffect, useRef } from 'react';
import { ask } from '#/components/overlay/ask';
import { useIsInFront } from '#/core/inFront';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { hasHomeWifis } from '#/model/devices/leader';
import { mayWrite } from '#/model/share/isShared';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { useNetworkState } from '../networkPage/networkState';
import { refreshCount } from '../networkPage/readNetwork';
import type { DetailWidgetProps } from './DetailWidgetProps';

/** Networks from before 1 February 2020 may keep their factory Wi-Fi. */
const MAY_KEEP_BEFORE = 1580486400000;

const isFactoryName = (ssidName = '') => /^@Tolvar-[bms]/.test(ssidName);

/**
 * Whether the network's only Wi-Fi has its factory name, so that anybody can join it. The cloud doesn't know the Wi-Fis
 * of devices that never had Internet, but the record has the main one.
 */
export const hasFactoryWifi = ({ ssidList = [], mainSsid }: NetworkRecord) =>
  ssidList.length ? ssidList.length === 1 && isFactoryName(ssidList[0]?.ssidName) : isFactoryName(mainSsid);

/** Whether to ask the user to change the factory Wi-Fi: he can do that now, and hasn't chosen to keep it. */
const shouldAskForWifi = (network: NetworkRecord) =>
  network.ssidList?.length === 1 &&
  hasFactoryWifi(network) &&
  hasSkill(network.skills, 'configWifi') &&
  !network.noNoticeDefaultWifi;

/**
 * Asks the user to change the Wi-Fi, which is still that of the factory. `onLater` runs if he leaves it as it is; on
 * old networks he isn't asked again then.
 */
const askForWifi = (network: NetworkRecord, fromNimbo: boolean, onLater?: () => void) => {
  const { lnid, createTime } = network;
  const mayKeep = !!createTime && createTime < MAY_KEEP_BEFORE;
  const keep = () => {
    network.noNoticeDefaultWifi = true;
    void networkStore.updateNetwork({ lnid, noNoticeDefaultWifi: true });
    onLater?.();
  };
  const change = () => {
    const screen = hasHomeWifis(network) ? 'HomeWifiList' : 'CreateNetSetWifi3';
    navigate(screen, { network, fromNimbo, isDefaultSet: true });
  };
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t('wifi.isFactoryDefaultWifi'),
    // Going back means “next time”, never “don't ask again”.
    cancelable: !mayKeep,
    buttons: [
      { text: I18n.t(mayKeep ? 'common.noNotice' : 'common.doNextTime'), onPress: mayKeep ? keep : onLater },
      { text: I18n.t('common.gotoSetting'), onPress: change },
    ],
  });
};

type Props = DetailWidgetProps & {
  /** The user leaves the Wi-Fi as it is. */
  onLater?: () => void;
};

/** Warns of a factory Wi-Fi at each visit, and whenever the user refreshes the page, if he may change it. */
export function DefaultWifiCheck({ network, fromNimbo, onLater }: Props) {
  const { query } = useNetworkState(network, fromNimbo);
  const lastCheck = useRef(-1);
  // Before the network is read, its Wi-Fis may be old.
  const isRead = !!query.data && !query.isFetching;
  const isInFront = useIsInFront();
  const currentCheck = refreshCount(network);
  const latestOnLater = useRef(onLater);
  latestOnLater.current = onLater;
  useEffect(() => {
    if (!isRead || !isInFront || lastCheck.current === currentCheck) return;
    lastCheck.current = currentCheck;
    const mayChange = !fromNimbo || mayWrite(network) !== false;
    if (mayChange && shouldAskForWifi(network)) askForWifi(network, fromNimbo, () => latestOnLater.current?.());
  }, [isRead, isInFront, currentCheck, network, fromNimbo]);
  return null;
}
