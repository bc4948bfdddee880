import { useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { limitToBound } from '#/features/clients';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Switches whether the gateway only lets in clients with a bound address. Asks the user first. */
export const useLimit = (network: NetworkRecord, fromNimbo: boolean, keys: readonly string[]) => {
  const t = I18n.t;
  const [isAsking, setAsking] = useState(false);
  const report = (isLimitNet: boolean, isConfirm: boolean) =>
    trackEvent(eventRecords.evClickLimitStaNet, { isLimitNet, isConfirm }, { network, fromNimbo });
  const setLimit = useWrite(
    async (enable: boolean) => {
      report(enable, true);
      await limitToBound({ network, pool: { sn: gatewaySnOf(network) } }, enable);
    },
    keys,
    () => toast.success(t('common.setSuccess')),
    { name: `limit ${network.lnid}` },
  );
  const change = (enable: boolean) => {
    report(enable, false);
    if (enable) return setAsking(true);
    ask({
      title: t('IpManageDetail.limitOff'),
      message: t('IpManageDetail.limitOffText'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => setLimit.run(false) }],
    });
  };
  const sheet = { isOpen: isAsking, onClosed: () => setAsking(false), onConfirm: () => setLimit.run(true) };
  return { change, sheet, isBusy: setLimit.isBusy };
};
