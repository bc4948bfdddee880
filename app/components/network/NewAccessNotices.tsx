import { useDeferredValue } from 'react';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useSingledOut } from '#/model/clients/useSingledOut';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { SmartSceneBusiness } from '#/model/scene/smart/initSmartScene';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { Ssid } from '#/services/device/wireless';
import { LateNotice } from '../screen/LateNotice';

type Props = NetworkTarget & { wlanId: Ssid['wlanId'] };

/** Rules for single clients go by their MACs, but many phones use another MAC for a Wi-Fi with a new name. */
const NewNameNotice = ({ network, fromNimbo, wlanId }: Props) =>
  useSingledOut(network, fromNimbo, wlanId) ? <LateNotice text={I18n.t('netInfo.newName')} /> : null;

const isPosters = ({ key, isOpen }: SmartSceneBusiness) => key === sceneProgramKeyList.scanLinkWiFi.key && isOpen;

/**
 * For forms that change a Wi-Fi's name or password: names what depends on the old ones. This comes while the user types,
 * and he has to read it before he saves, so it stands above the button.
 */
export function NewAccessNotices({ isRenamed, ...wifi }: Props & { isRenamed: boolean }) {
  // The key that renames the Wi-Fi is answered before the cloud is asked.
  const isRenamedLater = useDeferredValue(isRenamed, false);
  const programs = store.getState().internet.smartSceneArray as SmartSceneBusiness[];
  const ownPrograms = programs[0]?.lnid === wifi.network.lnid ? programs : [];
  const hasPosters = ownPrograms.some((row) => isPosters(row) || row.subList?.some(isPosters));
  return (
    <>
      {hasPosters ? <LateNotice text={I18n.t('netInfo.oldPosters')} /> : null}
      {isRenamedLater ? <NewNameNotice {...wifi} /> : null}
    </>
  );
}
