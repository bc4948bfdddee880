import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { CameraRow } from './CameraRow';
import { cameraKey, readCamerasByRecorder } from './cameras';
import { readRecorders } from './recorders';
import { usePlaces } from './usePlaces';

/** The cloud reaches a recorder through an online device of these product types. */
const relayTypes = ['KIV', 'ZOQ', 'VUX', 'GATEWAY'];

const hasRelay = ({ productTypeCountList }: NetworkRecord) =>
  !!productTypeCountList?.some(({ productType, onlineCount }) => onlineCount > 0 && relayTypes.includes(productType));

/**
 * Returns a network's video recorders, each with its title and its cameras. `cameras` is undefined if the cloud isn't
 * connected to the recorder.
 */
const readGroups = async (network: NetworkRecord) => {
  const cameras = await readCamerasByRecorder(network);
  const names = new Map((await readRecorders(network)).map(({ nvrIp, nvrName }) => [nvrIp, nvrName]));
  return [...new Set([...names.keys(), ...cameras.keys()])].map((address) => ({
    address,
    title: [I18n.t('ipc.recorderAt', { address }), names.get(address)].filter(Boolean).join(' · '),
    cameras: cameras.get(address),
  }));
};

/**
 * Lists a network's cameras by the video recorder that records them. Under a recorder to which the cloud isn't
 * connected, a row opens the recorders' logins instead. Without recorders, offers to add one if a device is online
 * through which the cloud can reach it (`hasRelay`).
 */
export function CamerasByRecorder({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const placeOf = usePlaces(network);
  const query = useRead([...cameraKey(network), 'groups'], async () => ({ groups: await readGroups(network) }));
  const signIn = () => navigate('LoginNvr', { network });
  return (
    <Reading
      query={query}
      failure={t('ipc.getIpcListFail')}
      isEmpty={({ groups }) => !groups.length}
      empty={
        hasRelay(network) ? (
          <Empty
            icon="nvr_new"
            title={t('ipc.loginNvrTip')}
            text={t('ipc.loginNvrNote')}
            action={t('ipc.getNow')}
            onAction={signIn}
          />
        ) : (
          <Empty icon="nvr_new" title={t('ipc.findIpcTip3')} />
        )
      }
    >
      {({ groups }) => (
        <>
          {groups.map(({ address, title, cameras }) => (
            <Rows key={address} title={title}>
              {cameras?.map((camera, index) => (
                <CameraRow key={camera.mac || index} {...{ network, camera, placeOf }} />
              )) ?? <Row title={t('ipc.nvrOffline')} note={t('ipc.nvrOfflineTip')} danger onPress={signIn} />}
            </Rows>
          ))}
          <Button onPress={signIn}>{t('ipc.refreshIpcList')}</Button>
        </>
      )}
    </Reading>
  );
}
