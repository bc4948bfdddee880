import { useState } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { RowTools } from '../../RowTools';
import { type DeliveryDeviceDetailRow, type DeliveryDeviceOverviewRow, isOwnRow } from '../records';
import { addDeliveryDeviceDetails, addDeliveryDeviceOverview } from '../reportCalls';
import { DetailRow } from './DetailRow';
import { typeLabel } from './deviceTypes';
import { EntrySheet } from './EntrySheet';
import type { Entry } from './entryForms';
import { lists, useRemoval } from './listRows';
import { ShortList } from './ShortList';
import { type Editing, useReportPart } from './useEditing';

const t = I18n.t;

/** The installed devices, by model and one by one. The cloud adds those of the network. */
export function DeviceRows({ editing }: { editing: Editing }) {
  const { network } = editing;
  const groupId = network.nimboGroupId;
  const [adding, setAdding] = useState<'deviceList' | 'deviceDetailList'>();
  const query = useReportPart(editing, 'devices', async (ask) => {
    const overview = await ask(lists.models.read);
    const details = await ask(lists.devices.read);
    return { deviceList: overview.list ?? [], deviceDetailList: details.list ?? [] };
  });
  const add = ({ productClass = '', sn = '', amount = '', ...rest }: Entry) => {
    const row = { ...rest, groupId, productClass, addingMode: 'MANUAL' };
    if (adding === 'deviceList') {
      trackEvent(eventRecords.evAddDeviceList, undefined, { network });
      return addDeliveryDeviceOverview({ ...row, amount: Number(amount) });
    }
    trackEvent(eventRecords.evAddDeviceDetailList, undefined, { network });
    return addDeliveryDeviceDetails({ ...row, sn });
  };
  const removeModel = useRemoval(editing, 'devices', lists.models, 'deliveryReport.deleteDevListFail', () =>
    toast.success(t('deliveryReport.deleteDevListSuccess')),
  );
  const onRemoveModel = ({ id }: DeliveryDeviceOverviewRow) => {
    trackEvent(eventRecords.evDeleteDeviceList, undefined, { network });
    removeModel.run(id);
  };
  const removeDevice = useRemoval(editing, 'devices', lists.devices, 'deliveryReport.deleteDevDetailFail', () =>
    toast.success(t('deliveryReport.deleteDevDetailSuccess')),
  );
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
        <Row icon="jia" title={t('deliveryReport.addDev')} arrow={false} onPress={() => setAdding('deviceList')} />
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
          onPress={() => setAdding('deviceDetailList')}
        />
      </Rows>
      <EntrySheet kind={adding} editing={editing} part="devices" onClosed={() => setAdding(undefined)} add={add} />
    </>
  );
}
