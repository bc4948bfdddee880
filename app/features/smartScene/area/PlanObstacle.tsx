/*
 * Turns the obstacle found while reading a network's plan into an empty page with an icon, a line
 * of advice and, for old firmware, a button. `adviceOf` picks the text by the obstacle's code, and
 * the component uses the same code for the icon and the button. A press records an event and then
 * starts the upgrade through `useWrite`.
 */
import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { useWrite } from '#/core/changes/useWrite';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { deviceUpgradeProcess } from '#/features/upgrade';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { Obstacle } from './readPlan';

type Props = NetworkTarget & { obstacle: Obstacle };

/** Returns what the user can do about an obstacle, or what the cloud says about it. */
const adviceOf = ({ code, msg, devices, canUpgrade }: Obstacle, fromNimbo: boolean): string => {
  const t = I18n.t;
  switch (code) {
    case sceneObstacles.offline:
      return t(fromNimbo ? 'NetSceneSmart.hasDevOffline' : 'NetSceneSmart.hasDevOffline1');
    case sceneObstacles.noGateway:
      return t('NetSceneSmart.hasNotGW');
    case sceneObstacles.oldFirmware:
      // Comes before the count, because advice to upgrade is of no use without new firmware. With
      // an upgrade and 2 devices, the text names the 2; if the count is 0 or absent, the cloud's
      // own message is shown.
      if (!canUpgrade) return t('NetSceneSmart.noFirmwareYet');
      return devices ? t('NetSceneSmart.hasUnsupportDev', { devCount: devices }) : msg;
    default:
      return msg;
  }
};

/**
 * Says why the network's Wi-Fis and wired networks can't be shown, and what helps. If the devices' firmware is too old,
 * a button upgrades it.
 */
export function PlanObstacle({ network, fromNimbo, obstacle }: Props) {
  const { code, msg, canUpgrade } = obstacle;
  // Hooks have to run on each render, so this is prepared for other obstacles, too, though only
  // old firmware gets the button.
  const upgrade = useWrite(() => deviceUpgradeProcess(undefined, network, true), []);
  const isOldFirmware = code === sceneObstacles.oldFirmware;
  const buttonText = I18n.t('NetInfoDetail.updateNow');
  const pressUpgrade = () => {
    // Recorded before the upgrade starts, so the press counts however the upgrade ends.
    trackEvent(
      eventRecords.evClickBaseNetworkPrompt,
      { unSupportCode: code, unSupportMsg: msg, selected: buttonText },
      { network },
    );
    upgrade.run();
  };
  return (
    <Empty
      picture={
        <IconTile
          name={isOldFirmware ? 'update' : 'sitemap'}
          tone={isOldFirmware ? 'primary' : 'neutral'}
          size={56}
          round
        />
      }
      title={I18n.t('NetSceneSmart.notNow')}
      text={adviceOf(obstacle, fromNimbo)}
      action={isOldFirmware && canUpgrade ? buttonText : undefined}
      onAction={pressUpgrade}
    />
  );
}
