import { ask } from '#/components/overlay/ask';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

const DAY = 86400000;

/** Networks from before 1 February 2020 may keep their first Wi-Fi for good. */
const MAY_KEEP = 1580486400000;

const hasFactoryWifi = ({ skills, noNoticeDefaultWifi, ssidList }: NetworkRecord) =>
  hasSkill(skills, 'configWifi') &&
  !noNoticeDefaultWifi &&
  ssidList?.length === 1 &&
  /^@Tolvar-[bms]/.test(ssidList[0]?.ssidName ?? '');

const askForWifi = (network: NetworkRecord, fromNimbo: boolean) => {
  const { lnid, createTime, masterList } = network;
  const mayKeep = !!createTime && createTime < MAY_KEEP;
  const keep = () => {
    network.noNoticeDefaultWifi = true;
    void networkStore.updateNetwork({ lnid, noNoticeDefaultWifi: true });
  };
  const change = () => {
    const isHome = masterList?.some(({ productType }) => productType.includes('WIM'));
    navigate(isHome ? 'HomeWifiList' : 'CreateNetSetWifi3', { network, fromNimbo, isDefaultSet: true });
  };
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t('wifi.isFactoryDefaultWifi'),
    cancelable: false,
    buttons: [
      { text: I18n.t(mayKeep ? 'common.noNotice' : 'common.doNextTime'), onPress: mayKeep ? keep : undefined },
      { text: I18n.t('common.gotoSetting'), onPress: change },
    ],
  });
};

/** An installer has just set up the network of a home, and opens it for the first time. */
const isForItsOwner = ({ enterNimboNetTimes = 0, masterList, isShared, createTime = 0 }: NetworkRecord) =>
  enterNimboNetTimes <= 1 &&
  ['WIM', 'PEQ'].includes(masterList?.[0]?.productType ?? '') &&
  !isShared &&
  Date.now() - createTime < 3 * DAY;

/** What the user should decide once the network is known; at most one thing for each visit. */
export const askAtFirstSight = (network: NetworkRecord, fromNimbo: boolean) => {
  if (hasFactoryWifi(network)) askForWifi(network, fromNimbo);
  else if (fromNimbo && isForItsOwner(network)) {
    ask({
      title: I18n.t('NetInfoDetail.handOverTitle'),
      message: I18n.t('NetInfoDetail.handOverText'),
      buttons: [
        { text: I18n.t('common.doNextTime'), style: 'cancel' },
        { text: I18n.t('NetInfoDetail.handOver'), onPress: () => navigate('NetSend', { network }) },
      ],
    });
  }
};
