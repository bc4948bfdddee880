import type { IconName } from '#/components/icon/Iconfont';

export type SceneKey = 'online_guard' | 'health' | 'guest_ssid' | 'smart_home' | 'cloud_print' | 'game' | 'blacklist';

type SceneItem = {
  key: SceneKey;
  name: string;
  /** What the item is for. */
  hint: string;
  icon: IconName;
  /** Warns of what is lost when it is switched off. If missing, it is switched off without asking. */
  risk?: string;
  /** Shown after it has been switched off. */
  done?: string;
};

/** The items of the tab, in order. */
export const SCENE_ITEM_LIST: SceneItem[] = [
  {
    key: 'online_guard',
    name: 'guardKid.title',
    hint: 'scene.onlineGuardHint',
    icon: 'shield-check',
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
