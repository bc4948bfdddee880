import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';

/** Leaves a choice of how to begin a project for the page that explains the ways, where they can be taken as well. */
export const explainWays = (scan: () => void, connect: () => void, onClosed?: () => void) => {
  onClosed?.();
  navigate('Difference', { onPressScanToAdd: scan, onPressConnectToAdd: connect, onClosed });
  trackEvent(eventRecords.evClickDifference3, { nowHasProject: true });
};
