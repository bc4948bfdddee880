/*
 * Joins a password form to the write that sets the password and to a read that names the main
 * devices the write doesn't reach. The write waits for its turn, then goes through the cloud or
 * through a session at the main device, and the screen closes after it. The read only adds to the
 * note, so the form can be used without waiting for it.
 */
import { NewPassword } from '#/components/form/NewPassword';
import { useHeader } from '#/components/header/useHeader';
import { orSay } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { learnMasters } from '#/model/devices/getMasterInfo';
import { otherMasters } from '#/model/devices/leader';
import { inPasswordTurn } from '#/model/onSite/adminPassword';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { setNetworkPassword } from '#/model/settings/setNetworkPassword';

/**
 * Lets the user set a new administrator password for all devices of a network. On site, only the main device that the
 * phone reaches gets it, with the devices that follow it. The page then names the other main devices.
 */
export default function EditKestroPassword({ route }: ScreenProps<'EditKestroPassword'>) {
  const t = I18n.t;
  // Without `fromNimbo` the screen works on site.
  const { network, fromNimbo = false } = route.params;
  useHeader({ title: t('createNet.modDevicePwd'), subtitle: network.networkName });

  const save = useWrite(
    async (password: string) => {
      // A function, so that the current password is read when the turn comes and not when the user
      // presses the button. A change that ran before may have replaced it.
      const set = () => setNetworkPassword(network, network.kestroPassword ?? '', password, fromNimbo);
      await inPasswordTurn(network, () => (fromNimbo ? set() : atMainDevice(network, set))).catch(
        orSay('createNet.modPwdFailed'),
      );
      trackEvent(eventRecords.ChangeKestroPW, undefined, { network });
      // Through the cloud, `setNetworkPassword` says so itself.
      if (!fromNimbo) toast.success(t('kestroPassword.success'));
    },
    [],
    () => back(route),
    { name: `password ${network.lnid}` },
  );
  // The list is empty until the read ends, and the note then leaves that sentence out.
  // `learnMasters` has to finish first, because `otherMasters` returns at once and can't wait for
  // it. A device without an alias is named by its serial number.
  const { data: otherNames = [] } = useRead(['placesWithOwnPassword', network.lnid], async () => {
    if (fromNimbo) return [];
    await learnMasters(network);
    return otherMasters(network).map(({ aliasName, serialNumber }) => aliasName || serialNumber);
  });
  return (
    <NewPassword
      label={t('createNet.devicePwdTip')}
      note={sentences(
        t('createNet.devicePwdEmptyTip'),
        otherNames.length > 0 && t('kestroPassword.otherPlaces', { names: listed(otherNames) }),
      )}
      currentPassword={network.kestroPassword}
      isUnsure={!!network.triedPassword}
      isBusy={save.isBusy}
      onSave={save.run}
    />
  );
}
