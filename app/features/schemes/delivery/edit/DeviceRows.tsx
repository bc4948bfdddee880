/*
 * Reads both device lists in one query and shows each in its own section, with a row below it that
 * opens the form for a new entry. One sheet serves both sections: `openForm` tells it which form
 * to show and tells `addDevice` which list gets the result. Adding and deleting use the `devices`
 * part that the query is keyed with. Delete tools appear only on rows that `isOwnRow` accepts.
 */
import { useState } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { RowTools } from '../../RowTools';
import { type DeliveryDeviceDetailRow, type DeliveryDeviceOverviewRow, isOwnRow } from '../records';
import { addDeliveryDeviceDetails, addDeliveryDeviceOverview } from '../reportCalls';
import { DetailRow } from './DetailRow';
import { typeLabel } from './deviceTypes';
import { EntrySheet } from './EntrySheet';
import type { Entry } from './entryForms';
import { readRows, reportLists, useRemoval } from './listRows';
import { partKey } from './reportParts';
import { ShortList } from './ShortList';

const t = I18n.t;

/**
 * These names do three jobs: they are the state for the open form, the `kind` of the sheet and the
 * choice of list in `addDevice`. They must therefore also be kinds of entry.
 */
type DeviceListName = 'deviceList' | 'deviceDetailList';

/** Adds what the user has typed to one of the report's lists: a model with its number, or a single device. */
const addDevice = (network: NetworkRecord, list: DeviceListName | undefined, entry: Entry) => {
  // `sn` and `amount` are taken out here, since each belongs to one list only: the number goes
  // with a model, the serial number with a single device.
  const { productClass = '', sn = '', amount = '', ...otherFields } = entry;
  // The fixed fields come after the typed ones, so an entry can't replace the group or the adding
  // mode.
  const row = { ...otherFields, groupId: network.nimboGroupId, productClass, addingMode: 'MANUAL' };
  // `list` is undefined only while the sheet is closed, so what follows this branch is the case of
  // a single device.
  if (list === 'deviceList') {
    // Tracked before the call, so the event counts attempts, including those that the cloud then
    // refuses.
    trackEvent(eventRecords.evAddDeviceList, undefined, { network });
    // The form holds texts, so '12' has to become the number 12 here.
    return addDeliveryDeviceOverview({ ...row, amount: Number(amount) });
  }
  trackEvent(eventRecords.evAddDeviceDetailList, undefined, { network });
  return addDeliveryDeviceDetails({ ...row, sn });
};

/**
 * Lists the report's devices twice: by model, and one by one. The cloud fills in those of the network; the user can add
 * others, and delete these again.
 */
export function DeviceRows({ network }: { network: NetworkRecord }) {
  const [openForm, setOpenForm] = useState<DeviceListName>();
  // The second list is read after the first. As they share one query, a failure of either makes
  // both sections show their failure text.
  const query = useRead(partKey(network, 'devices'), async () => ({
    deviceList: await readRows(network, reportLists.models),
    deviceDetailList: await readRows(network, reportLists.devices),
  }));
  // Each list has a removal of its own, so deleting a model disables the delete tools of the
  // models but not those of the single devices.
  const removeModel = useRemoval(network, 'devices', reportLists.models, 'deliveryReport.deleteDevListFail', () =>
    toast.success(t('deliveryReport.deleteDevListSuccess')),
  );
  const onRemoveModel = ({ id }: DeliveryDeviceOverviewRow) => {
    trackEvent(eventRecords.evDeleteDeviceList, undefined, { network });
    removeModel.run(id);
  };
  const removeDevice = useRemoval(network, 'devices', reportLists.devices, 'deliveryReport.deleteDevDetailFail', () =>
    toast.success(t('deliveryReport.deleteDevDetailSuccess')),
  );
  // Like `onRemoveModel`, this tracks the attempt first and then starts the removal, whose outcome
  // is reported by `removeDevice`.
  const onRemoveDevice = ({ id }: DeliveryDeviceDetailRow) => {
    trackEvent(eventRecords.evDeleteDeviceDetailList, undefined, { network });
    removeDevice.run(id);
  };

  return (
    <>
      <Rows title={t('deliveryReport.deviceOverview')}>
        <Reading query={query} failure={t('deliveryReport.getDevListFail')}>
          {({ deviceList }) => (
            <ShortList rows={deviceList}>
              {(row) => (
                <Row
                  key={row.id}
                  title={row.productClass}
                  note={[typeLabel(row.productType), row.remark].filter(Boolean).join(' · ')}
                  value={t('SetSceneResult.APUnit', { count: row.amount })}
                  control={
                    isOwnRow(row) ? (
                      <RowTools
                        name={row.productClass}
                        tools={[{ icon: 'shanchu', label: t('common.delete'), onPress: () => onRemoveModel(row) }]}
                        disabled={removeModel.isBusy}
                      />
                    ) : undefined
                  }
                />
              )}
            </ShortList>
          )}
        </Reading>
        <Row icon="jia" title={t('deliveryReport.addDev')} arrow={false} onPress={() => setOpenForm('deviceList')} />
      </Rows>
      <Rows title={t('deliveryReport.deviceDetails')} note={t('deliveryReport.passwordsInReport')}>
        <Reading query={query} failure={t('deliveryReport.getDeviceDetailFail')}>
          {({ deviceDetailList }) => (
            <ShortList rows={deviceDetailList}>
              {(row) => (
                <DetailRow key={row.id} row={row} isBusy={removeDevice.isBusy} onRemove={() => onRemoveDevice(row)} />
              )}
            </ShortList>
          )}
        </Reading>
        <Row
          icon="jia"
          title={t('deliveryReport.addDevDetail')}
          arrow={false}
          onPress={() => setOpenForm('deviceDetailList')}
        />
      </Rows>
      <EntrySheet
        kind={openForm}
        network={network}
        part="devices"
        onClosed={() => setOpenForm(undefined)}
        add={(entry) => addDevice(network, openForm, entry)}
      />
    </>
  );
}
