import { mayUseWifi } from '#/components/network/mayUseWifi';
import { Notice } from '#/components/screen/Notice';
import { navigate } from '#/core/navigation';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { readBegun } from '#/model/create/begun';
import { findRecord } from '#/model/create/newProject';
import { type HomeRouter, homeRouters } from '../../setup/prepare/homeRouters';

/**
 * Returns the Wi-Fi of a router that this phone has set up to repeat another Wi-Fi, and that hasn't registered with the cloud yet.
 * Empty if there is none.
 */
export const readRepeaterAway = async (): Promise<{ ssid: string }> => {
  const away = (await readBegun()).find(({ isSetUp, networkId }) => isSetUp && !findRecord(networkId)?.totalCount);
  return { ssid: away?.newSsids?.[0] ?? '' };
};

const openAgain = async (SSID: string) => {
  if (!(await mayUseWifi())) return;
  setCreateNetUuid(Date.now());
  const [selectProduct] = homeRouters as readonly [HomeRouter];
  navigate('FindDeviceAndCheckNet', { SSID, selectProduct });
};

/** Explains why that router isn't among the homes, and leads to the password of the Wi-Fi that it repeats. */
export function RepeaterAway() {
  const { ssid } = useRead(['repeaterAway'], readRepeaterAway).data ?? {};
  if (!ssid) return null;
  return (
    <Notice
      text={I18n.t('home.repeaterAway', { name: ssid })}
      action={I18n.t('createNet.enterAgain')}
      onAction={() => void openAgain(ssid)}
    />
  );
}
