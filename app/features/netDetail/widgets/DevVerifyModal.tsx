import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { getVerifyList } from '#/model/prepare/getVerifyList';
import { reEnterVerifyPassword } from '#/services/cloud/deviceVerify';
import { callInTenant } from '#/services/cloud/tenants';
import type { DetailWidgetProps } from './DetailWidgetProps';

/** Devices that the cloud can't manage, as it has no password that they take. One after the other is asked for. */
export function DevVerifyModal({ network }: DetailWidgetProps) {
  const key = ['verify', network.lnid];
  const { data } = useRead(key, async () => ({ list: await getVerifyList(network) }));
  const { run, isBusy } = useWrite(async () => {
    for (const { sn, productClass, msg } of data?.list ?? []) {
      const title = [I18n.t('NetInfoDetail.passwordOf', { device: productClass, sn }), msg].filter(Boolean).join('\n');
      const userPassword = await askDevicePassword(title);
      if (userPassword === undefined) return;
      const { success, msg: refusal } = await callInTenant(network, () => reEnterVerifyPassword({ sn, userPassword }));
      if (!success) throw new Error(refusal);
    }
  }, key);
  if (!data?.list.length) return null;
  return (
    <Notice
      text={I18n.t('NetInfoDetail.passwordsUnknown', { count: data.list.length })}
      action={isBusy ? undefined : I18n.t('NetInfoDetail.enterPassword')}
      onAction={() => void run()}
    />
  );
}
