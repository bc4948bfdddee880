import { useEffect, useRef } from 'react';
import { ask } from '#/components/overlay/ask';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { hasHomeWifis } from '#/model/devices/leader';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { useNetworkState } from '../networkPage/networkState';
import { refreshCount } from '../networkPage/readNetwork';
import type { DetailWidgetProps } from './DetailWidgetProps';

/** Networks from before 1 February 2020 may keep their factory Wi-Fi. */
const MAY_KEEP_BEFORE = 1580486400000;

export const hasFactoryWifi = ({ skills, noNoticeDefaultWifi, ssidList }: NetworkRecord) =>
  hasSkill(skills, 'configWifi') &&
  !noNoticeDefaultWifi &&
  ssidList?.length === 1 &&
  /^@Tolvar-[bms]/.test(ssidList[0]?.ssidName ?? '');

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
    cancelable: false,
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

/** Warns of a factory Wi-Fi at each visit, and whenever the user refreshes the page. */
export function DefaultWifiCheck({ network, fromNimbo, onLater }: Props) {
  const { query } = useNetworkState(network, fromNimbo);
  const checked = useRef(-1);
  // Until then, its Wi-Fis may be old.
  const isRead = !!query.data && !query.isFetching;
  const asked = refreshCount(network);
  const later = useRef(onLater);
  later.current = onLater;
  useEffect(() => {
    if (!isRead || checked.current === asked) return;
    checked.current = asked;
    if (hasFactoryWifi(network)) askForWifi(network, fromNimbo, () => later.current?.());
  }, [isRead, asked, network, fromNimbo]);
  return null;
}
