import { useState } from 'react';
import { askName } from '#/components/overlay/askName';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { LinkKind } from '#/services/switch/cloud/ports';
import type { CellClient } from './ipCells';
import { checkAddressName, nameAddresses, setKinds } from './nameAddresses';

type Options = {
  network: NetworkRecord;
  isStatic: boolean;
  kinds: LinkKind[];
  /** Shows a client as the user has changed it. */
  onChanged?: (client: CellClient, change: Partial<CellClient>) => void;
  /** The reads to renew after that. */
  keys?: readonly string[];
};

/**
 * Returns the actions on a client's card: rename it, choose what kind of device it is, and open the switch that it is
 * connected to. Without the first two if he may only look. `picker` is the list of kinds, which the screen has to show.
 */
export const useIpClients = ({ network, isStatic, kinds, onChanged, keys = [] }: Options) => {
  const t = I18n.t;
  /** The client whose kind the user is choosing. */
  const [clientToSort, setClientToSort] = useState<CellClient>();
  const rename = useWrite(
    async (client: CellClient, name: string) => {
      trackEvent(eventRecords.evClickStaNameSet, {}, { network, fromNimbo: true });
      await nameAddresses(network, [{ ...client, name }], isStatic);
      onChanged?.(client, { clientAlias: name });
    },
    keys,
    () => toast.success(t('netInfo.updateTerminalNameSuccess')),
  );
  const chooseKind = useWrite(
    async (client: CellClient, { deviceType: clientType, deviceClass: clientClass }: LinkKind) => {
      await setKinds(network, [{ mac: client.mac ?? '', clientClass, clientType }]);
      onChanged?.(client, { clientType, clientClass });
    },
    keys,
    () => toast.success(t('IpManager.saveSuccess')),
  );
  const openSwitch = useWrite(
    (sn: string) => getDeviceInfo(network, true, sn, network.masterList?.[0]),
    [],
    ({ data }) => {
      if (data) navigateByName('DevDetailInfo', { network, item: data, fromNimbo: true, localOnly: false });
    },
  );
  const askForName = (client: CellClient) =>
    askName({
      title: t('homeDeviceInfo.editName'),
      id: client.mac,
      name: client.clientAlias ?? '',
      check: checkAddressName,
      onConfirm: (name) => rename.run(client, name),
    });
  const picker = (
    <ListPickerModal
      isOpen={!!clientToSort}
      modalTitle={t('IpManageBatchRemark.selectStaTypeTitle')}
      initItem={kinds.find(({ deviceType }) => deviceType === clientToSort?.clientType)?.remark}
      dataList={kinds.map(({ remark = '' }) => remark)}
      onCloseModal={(confirmed, choice) => {
        const kind = kinds.find(({ remark }) => remark === choice?.selectChannel);
        if (confirmed && kind && clientToSort) chooseKind.run(clientToSort, kind);
        setClientToSort(undefined);
      }}
    />
  );
  return {
    picker,
    actions: {
      ...(mayWrite(network) !== false && { onRename: askForName, onChooseType: setClientToSort }),
      onOpenSwitch: openSwitch.run,
    },
  };
};
