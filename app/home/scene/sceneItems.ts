import type { IconName } from '#/components/icon/Iconfont';

export type SceneKey = 'online_guard' | 'health' | 'guest_ssid' | 'smart_home' | 'cloud_print' | 'game' | 'blacklist';

type SceneItem = {
  key: SceneKey;
  name: string;
  /** What it is good for. */
  hint: string;
  icon: IconName;
  /** What is lost when it is switched off. Without it nobody is asked. */
  risk?: string;
  /** Said when it is off. */
  done?: string;
};

/** What a home can do for those who live in it, in the order of the tab. */
export const SCENE_ITEM_LIST: SceneItem[] = [
  {
    key: 'online_guard',
    name: 'guardKid.title',
    hint: 'scene.onlineGuardHint',
    icon: 'emoticon-happy',
    risk: 'scene.closeGuard',
    done: 'scene.guardClosed',
  },
  {
    key: 'guest_ssid',
    name: 'netInfo.guestWifi',
    hint: 'scene.guestHint',
    icon: 'account-multiple',
    risk: 'scene.closeGuestTips',
  },
  {
    key: 'health',
    name: 'healtMode.title',
    hint: 'scene.healthHint',
    icon: 'clock',
    risk: 'healtMode.endAsk',
    done: 'healtMode.clearOk',
  },
  {
    key: 'smart_home',
    name: 'scene.smartName',
    hint: 'scene.smartHint',
    icon: 'lightbulb',
    risk: 'scene.closeSmartHomeTips',
  },
  { key: 'game', name: 'scene.gameName', hint: 'scene.gameHint', icon: 'controller' },
  {
    key: 'blacklist',
    name: 'scene.blackListName',
    hint: 'scene.blackListHint',
    icon: 'account-cancel',
    risk: 'scene.closeBlackListTips',
  },
  {
    key: 'cloud_print',
    name: 'CloudPrinter.mainTitle',
    hint: 'scene.printHint',
    icon: 'printer',
    risk: 'scene.closePrintTips',
    done: 'scene.cloudPrinterClosed',
  },
];
