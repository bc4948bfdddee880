import { mayUseWifi } from '#/components/network/mayUseWifi';
import { Notice } from '#/components/screen/Notice';
import { navigate } from '#/core/navigation';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { findRecord } from '#/model/create/newProject';
import { noteRegistered, readUnfinishedProjects } from '#/model/create/unfinishedProjects';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { type HomeRouter, homeRouters } from '../../setup/prepare/homeRouters';

const POLL_MS = 20 * 1000;
/** A repeater that isn't online by then may have a wrong password for the other Wi-Fi. */
const USUAL_MS = 2 * 60 * 1000;
/** Later the user has probably given up. */
const SHOWN_MS = 24 * 3600 * 1000;

const age = (setUpAt = 0) => Date.now() - setUpAt;

const readAwaited = async () => (await readUnfinishedProjects()).filter(({ setUpAt }) => age(setUpAt) < SHOWN_MS);

/**
 * Returns the Wi-Fi of a router that this phone has set up to repeat another Wi-Fi, and that hasn't registered with the cloud yet.
 * Empty if there is none.
 */
export const readRepeaterAway = async (): Promise<{ ssid: string; isLate: boolean }> => {
  const away = (await readAwaited()).find(({ networkId }) => !findRecord(networkId)?.totalCount);
  return { ssid: away?.newSsids?.[0] ?? '', isLate: age(away?.setUpAt) > USUAL_MS };
};

const readAgain = async () => {
  const awaited = (await readAwaited()).map(({ networkId }) => networkId);
  if (awaited.length) {
    await syncNetworks();
    await syncEnd();
    const registered = awaited.filter((lnid) => findRecord(lnid)?.totalCount);
    if (registered.length) await noteRegistered(registered);
  }
  return readRepeaterAway();
};

export const useRepeaterAway = () => useRead(['repeaterAway'], readAgain, POLL_MS).data;

const openAgain = async (SSID: string) => {
  if (!(await mayUseWifi())) return;
  setCreateNetUuid(Date.now());
  const [selectProduct] = homeRouters as readonly [HomeRouter];
  navigate('FindDeviceAndCheckNet', { SSID, selectProduct });
};

/** Says that a new router isn't online yet. If that takes too long, leads to the password of the Wi-Fi that it repeats. */
export function RepeaterAway() {
  const { ssid: name, isLate } = useRepeaterAway() ?? {};
  if (!name) return null;
  if (!isLate) return <Notice tone="primary" icon="progress-clock" text={I18n.t('home.repeaterSoon', { name })} />;
  return (
    <Notice
      text={I18n.t('home.repeaterAway', { name })}
      action={I18n.t('createNet.enterAgain')}
      onAction={() => void openAgain(name)}
    />
  );
}
