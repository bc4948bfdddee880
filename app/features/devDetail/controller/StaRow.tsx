import { Row } from '#/components/screen/Row';
import { Colors } from '#/core/constants/Colors';
import { formatMac } from '#/core/helpers/mac';
import { navigate } from '#/core/navigation';
import type { AcSta } from '#/services/cloud/clients';
import { labelled, speedOf, trafficOf } from './clientFigures';

type Props = {
  client: AcSta;
  /** It stands on the page of its access point, which it then doesn't name. */
  isAtPoint?: boolean;
};

/** Somebody's device behind an access controller. */
export const StaRow = ({ client, isAtPoint }: Props) => {
  const lines = [
    [client.ip, client.ssid].filter(Boolean).join(' · '),
    !isAtPoint && labelled('apMac', formatMac(client.apMac)),
    labelled('speed', speedOf(client)),
    labelled('traffic', trafficOf(client)),
  ];
  return (
    <Row
      icon="terminal"
      iconColor={Colors.primary5}
      title={formatMac(client.mac)}
      note={lines.filter(Boolean).join('\n')}
      onPress={() => navigate('AcStaDetailInfoEn', { detailInfo: client })}
    />
  );
};
