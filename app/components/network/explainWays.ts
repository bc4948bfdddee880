import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';

/** Closes the choice of how to begin a project, and opens a page that explains the ways and can start them, too. */
export const explainWays = (scan: () => void, connect: () => void, onClosed?: () => void) => {
  onClosed?.();
  navigate('Difference', { onPressScanToAdd: scan, onPressConnectToAdd: connect, onClosed });
  trackEvent(eventRecords.evClickDifference3, { nowHasProject: true });
};
