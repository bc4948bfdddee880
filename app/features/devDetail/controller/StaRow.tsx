import { Row } from '#/components/screen/Row';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { AcSta } from '#/services/cloud/clients';
import { speedOf, trafficOf } from './clientFigures';

type Props = {
  client: AcSta;
  /** Shown on the page of its access point, which needn't be named there. */
  isOnPointPage?: boolean;
};

/**
 * A row for a client of an access controller, with its address, Wi-Fi, access point, speed and traffic. A press opens
 * its page.
 */
export const StaRow = ({ client, isOnPointPage }: Props) => {
  const lines = [
    [client.ip, client.ssid].filter(Boolean).join(' · '),
    !isOnPointPage && labelled(I18n.t('devDetailIntl.apMac'), macText(client.apMac)),
    labelled(I18n.t('devDetailIntl.speed'), speedOf(client)),
    labelled(I18n.t('devDetailIntl.traffic'), trafficOf(client)),
  ];
  return (
    <Row
      icon="terminal"
      iconColor={Colors.primary5}
      title={macText(client.mac)}
      note={lines.filter(Boolean).join('\n')}
      onPress={() => navigate('AcStaDetailInfoEn', { detailInfo: client })}
    />
  );
};
