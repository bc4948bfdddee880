import { useState } from 'react';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { LateNotice } from '#/components/screen/LateNotice';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { getVerifyList } from '#/model/prepare/getVerifyList';
import { mayWrite } from '#/model/share/isShared';
import { reEnterVerifyPassword } from '#/services/cloud/deviceVerify';
import type { DetailWidgetProps } from './DetailWidgetProps';

/** A device whose password the cloud doesn't know. */
type UnverifiedDevice = Awaited<ReturnType<typeof getVerifyList>>[number];

const nameOf = ({ productClass, sn }: UnverifiedDevice) => `${productClass} (${sn})`;

/**
 * Says that the cloud doesn't know the passwords of some devices, and lets the user enter them. Shows nothing if there
 * are no such devices, or if the user may only look at the network.
 */
export function DevVerifyModal({ network }: DetailWidgetProps) {
  const key = ['verify', network.lnid];
  const { data } = useRead(key, async () => ({ list: await getVerifyList(network) }));
  const [isChoosing, setChoosing] = useState(false);
  const { run, isBusy } = useWrite(async ({ sn, productClass, msg }: UnverifiedDevice) => {
    const title = [I18n.t('NetInfoDetail.passwordOf', { device: productClass, sn }), msg].filter(Boolean).join('\n');
    const userPassword = await askDevicePassword(title);
    if (userPassword === undefined) throw new Canceled();
    await changeAtCloud(network, () => reEnterVerifyPassword({ sn, userPassword }));
  }, key);
  const devices = data?.list ?? [];
  const [firstDevice] = devices;
  if (!firstDevice || mayWrite(network) === false) return null;
  const text = I18n.t('NetInfoDetail.passwordsUnknown', { count: devices.length });
  return (
    <>
      <LateNotice
        text={text}
        action={isBusy ? undefined : I18n.t('NetInfoDetail.enterPassword')}
        onAction={() => (devices.length > 1 ? setChoosing(true) : run(firstDevice))}
      />
      <ListPickerModal
        isOpen={isChoosing}
        modalTitle={text}
        dataList={devices.map(nameOf)}
        onCloseModal={(_, choice) => {
          setChoosing(false);
          const chosenDevice = choice && devices[choice.scrollIndex];
          if (chosenDevice) run(chosenDevice);
        }}
      />
    </>
  );
}
