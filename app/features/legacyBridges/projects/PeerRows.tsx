import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { type Peer, peerName } from './oneBridge';

/** The bridges linked with this one. Those at the cameras also hear each other, which is no link. */
export function PeerRows({ peers, role }: { peers: Peer[]; role: string }) {
  const t = I18n.t;
  const linkedPeers = peers.filter((peer) => role !== 'CPE' || peer.role !== 'CPE');
  const noteOf = ({ rxrate = '–', rssi = '–' }: Peer) =>
    `${labelled(t('netBridgeMng.speedIs'), withUnit(rxrate, 'Mbps'))} | ${labelled(t('netBridgeMng.signalStrength'), withUnit(rssi, 'dBm'))}`;
  return (
    <Rows title={t('netBridgeMng.linkedWith')}>
      {linkedPeers.length ? null : <Row title={t('netBridgeMng.noPeers')} onPress={() => navigate('NetBrideLead')} />}
      {linkedPeers.map((peer) => (
        <Row key={peer.mac} icon="bridge" title={peerName(peer)} note={noteOf(peer)} />
      ))}
    </Rows>
  );
}
