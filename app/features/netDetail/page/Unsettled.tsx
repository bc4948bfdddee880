/*
 * Shows up to two notices about things the cloud can't find out alone: passwords that devices
 * take, and the kind of place. Each part reads its own state from the cloud side and draws nothing
 * while there is nothing to ask. Its write is given the same key as its read. The two work
 * independently, so a failure in one doesn't hide the other.
 */
import { useState } from 'react';
import { askDevicePassword } from '#/components/overlay/askDevicePassword';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { getVerifyList } from '#/model/prepare/getVerifyList';
import { allSceneList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { reEnterVerifyPassword } from '#/services/cloud/deviceVerify';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { getSmartScene } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';

type Props = { network: NetworkRecord };

/** Devices that the cloud can't manage, as it has no password that they take. */
function Passwords({ network }: Props) {
  const key = ['verify', network.lnid];
  const { data } = useRead(key, async () => ({ list: await getVerifyList(network) }));
  const { run, isBusy } = useWrite(async () => {
    // One device after another, as each needs its own dialog. With three devices and a refusal at
    // the second, the first password has been sent, and the third device is not asked about in
    // this run.
    for (const { sn, productClass, msg } of data?.list ?? []) {
      // The device's message goes on a second line. If it has none, the filter drops it and no
      // empty line is left.
      const title = [I18n.t('NetInfoDetail.passwordOf', { device: productClass, sn }), msg].filter(Boolean).join('\n');
      const userPassword = await askDevicePassword(title);
      // Undefined means that no password was given. It ends the whole round, not just this device,
      // and doesn't count as an error.
      if (userPassword === undefined) return;
      const { success, msg: refusal } = await callInTenant(network, () => reEnterVerifyPassword({ sn, userPassword }));
      // A refusal comes back as a result and not as an exception, so it has to be thrown for the
      // write to count as failed.
      if (!success) throw new Error(refusal);
    }
  }, key);
  // Covers both a list that hasn't been read and one that is empty.
  if (!data?.list.length) return null;
  return (
    <Notice
      text={I18n.t('NetInfoDetail.passwordsUnknown', { count: data.list.length })}
      action={isBusy ? undefined : I18n.t('NetInfoDetail.enterPassword')}
      onAction={() => void run()}
    />
  );
}

/** What kind of place it is, as long as nobody has said. */
function Scene({ network }: Props) {
  // The scene is stored under this group id, whereas the read takes the whole record.
  const { nimboGroupId } = network;
  const key = ['scene', network.lnid];
  const [isOpen, setOpen] = useState(false);
  const { data } = useRead(key, () => callInTenant(network, () => getSmartScene(network)));
  const { run } = useWrite(
    (scene: string) =>
      callInTenant(network, () =>
        setNimboScene(nimboGroupId, scene, scene === 'COMMON' ? I18n.t('domain.commonScence') : ''),
      ),
    key,
  );
  // An unanswered read, a scene that is already set and a shared network all leave the place
  // empty.
  if (!data || data.sceneType || network.isShared) return null;
  return (
    <>
      <Notice
        tone="primary"
        text={I18n.t('domain.selectProgramType')}
        action={I18n.t('NetInfoDetail.chooseScene')}
        onAction={() => setOpen(true)}
      />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={I18n.t('domain.selectProgramType')}
        dataList={allSceneList.map(({ name }) => name)}
        onCloseModal={(confirmed, choice) => {
          setOpen(false);
          // The index counts in the same list that filled the picker. Without a choice it is -1,
          // which gives no scene, so even a confirmed picker then writes nothing.
          const scene = allSceneList[choice?.scrollIndex ?? -1];
          if (confirmed && scene) void run(scene.nimboKey);
        }}
      />
    </>
  );
}

/** What only the user can tell the cloud of this network. */
export const Unsettled = ({ network }: Props) => (
  <>
    <Passwords network={network} />
    <Scene network={network} />
  </>
);
