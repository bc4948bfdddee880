/*
 * Offers two cards, each of which records an event and then reports `'scan'` or `'create'` to the
 * caller through `_tabCreateOrScan`. The help button hands the same two functions to
 * `explainWays`, so a choice made through them there is recorded and reported just as on the
 * cards.
 */
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { ChooseCard, type ChooseProps, ChooseSheet } from '../network/ChooseSheet';
import { explainWays } from '../network/explainWays';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';

/**
 * A sheet on which the user chooses how to add the devices of a new project: by scanning their code, or over their
 * Wi-Fi. The choice doesn't close it.
 */
export function ChooseProjectMethod({ isOpen, onClosed, _tabCreateOrScan }: ChooseProps) {
  // The event is recorded first, and also when there is no `_tabCreateOrScan` to call.
  const scan = () => {
    trackEvent(eventRecords.evClickScanToAdd3, { nowHasProject: false });
    _tabCreateOrScan?.('scan');
  };
  const connect = () => {
    trackEvent(eventRecords.evClickConnectWiFiToAdd3, { nowHasProject: false });
    _tabCreateOrScan?.('create');
  };
  // Both cards get their picture at the same width, so they look alike.
  const picture = (name: string) => <Picture source={getImage(name)} style={{ width: 124 }} />;
  return (
    <ChooseSheet
      isOpen={isOpen}
      onClosed={onClosed}
      onHelp={() => explainWays(scan, connect, onClosed)}
      title={I18n.t('createNet3.addNewProject')}
      question={I18n.t('createNet3.haveVanloAP')}
      minHeight={345}
    >
      <ChooseCard
        picture={picture('scanAdd')}
        name={I18n.t('createNet3.no')}
        way={I18n.t('createNet3.scanQRCode')}
        onPress={scan}
      />
      <ChooseCard
        picture={picture('sonAdd')}
        name={I18n.t('createNet3.yes')}
        way={I18n.t('createNet3.connectToWiFi')}
        onPress={connect}
      />
    </ChooseSheet>
  );
}
