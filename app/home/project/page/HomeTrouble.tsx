/*
 * Picks at most one notice for the home, trying the causes in a fixed order: no main router, a
 * restart, a firmware installation, all routers offline, some offline. What explains an absence
 * comes before the plain offline warnings. A user who may only look at the home gets the same
 * texts, but no way to add a router or change its Internet access.
 */
import { LateNotice } from '#/components/screen/LateNotice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Refused } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { navigationToDevDetail } from '#/features/devDetail';
import { deviceUpgradeProcess, useInstallation } from '#/features/upgrade';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { InternetSettingsRow } from '../../setup/InternetSettingsRow';
import { isLookOnly } from '../../shared/LookOnly';
import { lacksMain, whyAway } from '../../shared/routerTrouble';
import { gotoChooseUpstream, gotoCreateNet } from '../add/addRouter';

type Props = { home: NetworkRecord; onRetry: () => void };

/** For a router without a cable, opens the choice of the Wi-Fi that gives it Internet. */
const UpstreamRow = ({ home }: Pick<Props, 'home'>) => (
  <Rows>
    <Row
      icon="wifi"
      title={I18n.t('createNet.wirelessBridge')}
      note={I18n.t('createNet.wirelessBridgeTips')}
      onPress={() => void gotoChooseUpstream(home)}
    />
  </Rows>
);

/**
 * Shows the main problem with the home's routers, and what to do about it: the main router is gone, routers restart or
 * install firmware, or all or some are offline. Shows nothing if all are online.
 */
export function HomeTrouble({ home, onRetry }: Props) {
  const { deviceList = [], masterList = [] } = home;
  // If no devices are listed, the first entry of `masterList` is judged alone. If that is empty
  // too, no router counts as offline.
  const knownDevices = deviceList.length ? deviceList : masterList.slice(0, 1);
  const offlineDevices = knownDevices.filter((device) => !isOnlineNow(device));
  // As a hook, this has to run before the early returns below, even when its answer isn't used. It
  // asks about the offline routers only.
  const installation = useInstallation(
    home,
    offlineDevices.map(({ serialNumber }) => serialNumber),
  );
  if (lacksMain(home)) {
    const add = isLookOnly(home) ? undefined : () => void gotoCreateNet(home);
    return (
      <LateNotice
        tone="danger"
        text={I18n.t('home.noMainHelp')}
        action={I18n.t('createNet.addRouter')}
        onAction={add}
      />
    );
  }
  const [offlineDevice, ...otherDevices] = offlineDevices;
  if (offlineDevice && whyAway(home) === 'restarting') {
    return <LateNotice tone="primary" icon="restart" text={I18n.t('devDetail.restartingText')} />;
  }
  // Waits for the answer about the installation, so that a router that is busy updating isn't
  // first reported as offline.
  if (!offlineDevice || installation.isPending) return null;
  if (installation.data?.isRunning) {
    return (
      <LateNotice
        tone="primary"
        icon="progress-clock"
        text={I18n.t('deviceUpdate.upgrading')}
        action={I18n.t('home.seeRouter')}
        onAction={() => void deviceUpgradeProcess(undefined, home, true)}
      />
    );
  }
  // The routers may be installing firmware: warns the user against taking their power.
  const risk = installation.error instanceof Refused && I18n.t('deviceUpdate.riskUnread');
  // With 1 of 1 routers offline this is true; with 2 of 3 the notice at the end counts 2. Two
  // empty lists can't get here, as there is then no `offlineDevice`.
  const areAllOffline = offlineDevices.length === knownDevices.length;
  if (areAllOffline) {
    const t = I18n.t;
    // A main router in this mode gets its Internet over another Wi-Fi, so the help and the row
    // lead to that choice instead of the Internet settings.
    const isRepeater = masterList[0]?.devMode === 'wirelessBridge';
    const help = t(isRepeater ? 'home.upstreamHelp' : 'home.offlineHelp');
    const wayToInternet = isRepeater ? <UpstreamRow home={home} /> : <InternetSettingsRow home={home} />;
    return (
      <LateNotice tone="danger" text={sentences(help, risk)} action={t('home.lookAgain')} onAction={onRetry}>
        {isLookOnly(home) ? null : wayToInternet}
      </LateNotice>
    );
  }
  const name = offlineDevice.aliasName || offlineDevice.productClass;
  // `otherDevices` leaves out the first offline router, hence the 1.
  const count = otherDevices.length + 1;
  const text = otherDevices.length ? I18n.t('home.someAway', { count }) : I18n.t('home.oneAway', { name });
  // Even if several routers are away, the action opens the first one.
  return (
    <LateNotice
      text={sentences(text, risk)}
      action={I18n.t('home.seeRouter')}
      onAction={() => void navigationToDevDetail(home, offlineDevice, true)}
    />
  );
}
