import { useEffect } from 'react';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { LateNotice } from '#/components/screen/LateNotice';
import { navigate } from '#/core/navigation';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { findRecord } from '#/model/create/newProject';
import { noteRegistered, readUnfinishedProjects } from '#/model/create/unfinishedProjects';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { type HomeRouter, homeRouters } from '../../setup/prepare/homeRouters';
import { chooseHome } from '../homes/currentHome';

const POLL_INTERVAL_MS = 20 * 1000;
/** A repeater that isn't online by then may have a wrong password for the other Wi-Fi. */
const USUAL_DELAY_MS = 2 * 60 * 1000;
/** Later the user has probably given up. */
const MAX_AGE_MS = 24 * 3600 * 1000;

const ageOf = (setUpAt = 0) => Date.now() - setUpAt;

const readRecentSetups = async () =>
  (await readUnfinishedProjects()).filter(({ setUpAt }) => ageOf(setUpAt) < MAX_AGE_MS);

/**
 * Returns the Wi-Fi of a router that this phone has set up to repeat another Wi-Fi, and that hasn't registered with the
 * cloud yet. Empty if there is none.
 */
export const readRepeaterAway = async (): Promise<{ ssid: string; isLate: boolean }> => {
  const repeater = (await readRecentSetups()).find(({ networkId }) => !findRecord(networkId)?.totalCount);
  return { ssid: repeater?.newSsids?.[0] ?? '', isLate: ageOf(repeater?.setUpAt) > USUAL_DELAY_MS };
};

/** A home that has come online since it was set up, until the page shows it. */
let newHomeLnid: string | undefined;

/** Asks the cloud whether the routers have registered meanwhile, and returns one that hasn't. */
const renewRepeaterAway = async () => {
  const awaitedIds = (await readRecentSetups()).map(({ networkId }) => networkId);
  if (awaitedIds.length) {
    await syncNetworks();
    await syncEnd();
    const registeredIds = awaitedIds.filter((lnid) => findRecord(lnid)?.totalCount);
    if (registeredIds.length) await noteRegistered(registeredIds);
    newHomeLnid = registeredIds[0] ?? newHomeLnid;
  }
  return { ...(await readRepeaterAway()), newHomeLnid };
};

export const useRepeaterAway = () => useRead(['repeaterAway'], renewRepeaterAway, POLL_INTERVAL_MS).data;

/** Opens the setup of the router behind the Wi-Fi `SSID` again. */
const enterPasswordAgain = async (SSID: string) => {
  if (!(await mayUseWifi())) return;
  setCreateNetUuid(Date.now());
  const [selectProduct] = homeRouters as readonly [HomeRouter];
  navigate('FindDeviceAndCheckNet', { SSID, selectProduct });
};

/**
 * Shown after the setup of a router that repeats another Wi-Fi: says that the router isn't online yet, and if that
 * takes too long, lets the user enter the password of the other Wi-Fi again. Once the router is online, offers to show
 * its home, unless it is `home`, which the page shows already.
 */
export function RepeaterAway({ home }: { home?: NetworkRecord }) {
  const answer = useRepeaterAway();
  const { ssid: name, isLate } = answer ?? {};
  const newHome = answer?.newHomeLnid ? findRecord(answer.newHomeLnid) : undefined;
  const isShown = newHome?.lnid === home?.lnid;
  useEffect(() => {
    if (isShown) newHomeLnid = undefined;
  }, [isShown]);
  if (newHome && !isShown) {
    return (
      <LateNotice
        tone="success"
        text={I18n.t('home.repeaterHere', { name: newHome.networkName })}
        action={I18n.t('home.seeRouter')}
        onAction={() => chooseHome(newHome)}
      />
    );
  }
  if (!name) return null;
  if (!isLate) return <LateNotice tone="primary" icon="progress-clock" text={I18n.t('home.repeaterSoon', { name })} />;
  return (
    <LateNotice
      text={I18n.t('home.repeaterAway', { name })}
      action={I18n.t('createNet.enterAgain')}
      onAction={() => void enterPasswordAgain(name)}
    />
  );
}
