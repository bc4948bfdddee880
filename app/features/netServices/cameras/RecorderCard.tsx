/*
 * Draws one recorder as a group of rows whose content depends on two props. `cameras` says whether
 * the cloud is connected to the recorder, and `isConnectionKnown` whether its absence means
 * anything yet. Edit, rename and delete start from the menu; rename and delete share `keys` with
 * the other camera data, and the menu button is disabled while either is running. The card doesn't
 * change its own recorder: new values reach it through its props.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { ActionListSheet } from '#/components/overlay/ActionListSheet';
import { askName } from '#/components/overlay/askName';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NvrRecord } from '#/services/cloud/cameras';
import { CameraRow } from './CameraRow';
import type { Camera } from './cameras';
import { cameraKey } from './cameras';
import { wrongName } from './RecorderForm';
import { RemoteAccessRows } from './RemoteAccessRows';
import { changeRecorder, deleteRecorder } from './recorders';
import { useMakers } from './useMakers';
import type { PlaceText } from './usePlaces';

type Props = {
  network: NetworkRecord;
  recorder: NvrRecord;
  /** Undefined while the cloud isn't connected to the recorder. */
  cameras?: Camera[];
  /** Whether it is known to which recorders the cloud is connected. */
  isConnectionKnown: boolean;
  placeOf: PlaceText;
};

/**
 * Shows a video recorder with its remote access and its cameras, and a menu to edit, rename or delete it. If the cloud
 * isn't connected to the recorder, a row opens its login instead.
 */
export function RecorderCard({ network, recorder, cameras, isConnectionKnown, placeOf }: Props) {
  const t = I18n.t;
  // A missing name becomes an empty text, so that the checks below can fall back to the address
  // with `||`.
  const { id, nvrName = '', nvrIp, nvrManufacturer } = recorder;
  const makers = useMakers().data?.makers;
  // The recorder stores the maker's id. Until the list is read, or if no id in it matches, the
  // stored value itself is shown. The comparison is strict: a stored '7' doesn't match the id 7.
  const maker = makers?.find(({ id }) => id === nvrManufacturer)?.name ?? nvrManufacturer;
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [areCamerasShown, showCameras] = useState(true);
  const keys = cameraKey(network);
  const rename = useWrite((name: string) => changeRecorder(network, id, { nvrName: name }), keys);
  const remove = useWrite(
    () => deleteRecorder(network, recorder),
    keys,
    () => toast.success(t('deliveryReport.deleteSuccess')),
  );

  // The whole recorder goes along as a parameter. The menu and the row for a lost connection both
  // lead here.
  const edit = () => navigate('SmartSceneLoginNVR', { network, isEdit: true, editItem: recorder });
  const askForName = () =>
    askName({ title: t('ipc.renameNVR'), id: `${id}`, name: nvrName, check: wrongName, onConfirm: rename.run });
  const askToRemove = () => askToConfirm(t('ipc.isSureDeleteNVR', { name: nvrName || nvrIp }), remove.run);
  const isBusy = rename.isBusy || remove.isBusy;
  // Only used once the connection is known; before that the icon stays neutral, so that a recorder
  // isn't marked as failed too early.
  const connectionTone = cameras ? 'primary' : 'danger';
  // The address is listed only if the title shows the name; for an unnamed recorder the first
  // entry is an empty text, which is filtered out below, as the title is already the address. A
  // missing maker drops out in the same way.
  const details = [nvrName && nvrIp, maker && labelled(t('NetInfoDetail.NVRVendor'), maker)];
  // An empty list of cameras still counts as connected, since an empty array is truthy: the remote
  // access and a count of 0 are shown. With `cameras` undefined, the login row appears only if the
  // connection is known; otherwise the card has just its head. The menu is hidden only if
  // `mayWrite` returns exactly false, so an undecided result leaves it in place.
  return (
    <>
      <Rows
        head={
          <View style={styles.head}>
            <IconTile name="nvr_new" tone={isConnectionKnown ? connectionTone : 'neutral'} />
            <View style={styles.names}>
              <Text role="heading" style={type.header}>
                {nvrName || nvrIp}
              </Text>
              {details.filter(Boolean).map((detail) => (
                <Text key={detail} style={type.note}>
                  {detail}
                </Text>
              ))}
            </View>
            {mayWrite(network) === false ? null : (
              <Press
                reach={10}
                disabled={isBusy}
                aria-label={t('ipc.moreFor', { name: nvrName || nvrIp })}
                onPress={() => setMenuOpen(true)}
              >
                <Iconfont name="hengdian" color={Colors.text2} />
              </Press>
            )}
          </View>
        }
      >
        {cameras ? (
          <RemoteAccessRows network={network} address={nvrIp} />
        ) : isConnectionKnown ? (
          <Row title={t('ipc.nvrOffline')} note={t('ipc.nvrOfflineTip')} danger onPress={edit} />
        ) : null}
        {cameras ? (
          <Row
            title={t('ipc.ipcList')}
            value={cameras.length}
            unfolded={areCamerasShown}
            onPress={() => showCameras(!areCamerasShown)}
          />
        ) : null}
        {areCamerasShown
          ? cameras?.map((camera, index) => <CameraRow key={camera.mac || index} {...{ network, camera, placeOf }} />)
          : null}
      </Rows>
      <ActionListSheet
        visible={isMenuOpen}
        onClosed={() => setMenuOpen(false)}
        actList={[
          { act: 'editNVR', actName: t('ipc.editNVR'), actFunc: edit },
          { act: 'renameNVR', actName: t('ipc.renameNVR'), actFunc: askForName },
          { act: 'deleteNVR', actName: t('ipc.deleteNVR'), actFunc: askToRemove },
        ]}
      />
    </>
  );
}

/**
 * `names` takes up the width that the icon and the menu button leave, which keeps the button at
 * the right edge and lets a long name wrap.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  names: { flex: 1 },
});
