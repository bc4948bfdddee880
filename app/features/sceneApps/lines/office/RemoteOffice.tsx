import { useEffect } from 'react';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { I18n } from '#/core/text/I18n';
import { remoteAccessKey } from '#/model/readKeys';
import { readRemoteAccess } from '#/model/vpn/remoteAccess';
import { triggerPortAndSwitch } from '#/services/device/kov/cloud';
import { useProgram } from '../../useProgram';
import { SceneVpnConfig } from './SceneVpnConfig';

/**
 * Shows the network's VPN, through which users work from anywhere as in the office. Also makes the cloud read the state
 * of the router's Internet lines anew, and then shows the new data.
 */
export default function RemoteOffice({ network, fromNimbo }: SceneCardProps) {
  const key = remoteAccessKey(network);
  const query = useProgram(network, key, {
    read: () => readRemoteAccess(network),
    isInUse: ({ isOn }) => isOn,
  });
  const sn = query.data?.router.serialNumber;
  // The cloud's copy of the router's lines may be old. It is shown until a new one has been read.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each router
  useEffect(() => {
    if (!sn) return;
    const stopFlag = { stop: false };
    triggerPortAndSwitch(sn, stopFlag, network).then(
      (isRead) => void (isRead && !stopFlag.stop && query.refetch()),
      () => {},
    );
    return () => {
      stopFlag.stop = true;
    };
  }, [sn]);
  return (
    <Reading query={query} failure={I18n.t('sceneApply.getVpnFail')}>
      {(access) => <SceneVpnConfig {...{ network, fromNimbo, access }} accessQueryKey={key} reload={query.refetch} />}
    </Reading>
  );
}
