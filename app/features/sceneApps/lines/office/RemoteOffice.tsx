import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { I18n } from '#/core/text/I18n';
import { remoteAccessKey } from '#/model/readKeys';
import { readRemoteAccess } from '#/model/vpn/remoteAccess';
import { useProgram } from '../../useProgram';
import { SceneVpnConfig } from './SceneVpnConfig';

/** People work from anywhere as if they were in the office. */
export default function RemoteOffice({ network, fromNimbo }: SceneCardProps) {
  const key = remoteAccessKey(network);
  const read = useProgram(
    network,
    key,
    () => readRemoteAccess(network),
    ({ isOn }) => isOn,
  );
  return (
    <Reading read={read} failure={I18n.t('sceneApply.getVpnFail')}>
      {(access) => <SceneVpnConfig {...{ network, fromNimbo, access }} renewed={key} reload={read.refetch} />}
    </Reading>
  );
}
