/*
 * Shows the report's cameras as rows and opens a sheet over them to add, change or delete one. A
 * single state value joins the two: a press on a row puts that camera in it, the add row puts an
 * empty object in it, and closing the sheet clears it. The sheet writes under the same `cameras`
 * key with which the list is read. On success it closes first and then shows a toast; on failure
 * it stays open with the fault text.
 */
import { useRef, useState } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { MonitorDeviceRow } from '../records';
import { getMonitorManufactorList } from '../reportCalls';
import { saveCamera, toScreenRow } from './cameraRows';
import { typeLabel } from './deviceTypes';
import { readRows, removeRow, reportLists } from './listRows';
import { MonitorSheet, type SheetRow } from './MonitorSheet';
import { partKey } from './reportParts';

const t = I18n.t;

/**
 * `row` is partial because a new camera starts as `{}`. The sheet counts as an edit only if
 * `manufacture` is filled in.
 */
type SheetProps = { network: NetworkRecord; row: Partial<MonitorDeviceRow>; onClosed: () => void };

/**
 * A sheet on which the user adds, changes or deletes a kind of camera in the report. It stays open until that is
 * stored.
 */
function CameraSheet({ network, row, onClosed }: SheetProps) {
  const makers = useRead(partKey(network, 'makers'), () => atCloud(network, getMonitorManufactorList));
  // Stays the same object through all renders of this sheet, so a second try after a failure hands
  // `saveCamera` what the first one recorded. Closing the sheet unmounts it, and the next camera
  // starts with an empty record.
  const progress = useRef<ChangeProgress>({}).current;
  const [fault, setFault] = useState<string>();
  const { run, isBusy } = useWrite(
    async ({ isDelete, ...item }: SheetRow) => {
      const { id } = item;
      if (isDelete && id !== undefined) {
        await removeRow(network, reportLists.cameras, id, 'deliveryReport.deleteMonitorFail');
        return 'deliveryReport.deleteSuccess';
      }
      // Gets the row as it was when the sheet opened as well as the values from the sheet.
      await saveCamera(progress, network, row, item);
      return 'deliveryReport.saveSuccess';
    },
    partKey(network, 'cameras'),
    (successText) => {
      onClosed();
      toast.success(t(successText));
    },
    { setFault },
  );
  return (
    <MonitorSheet
      initState={row}
      isEdit={!!row.manufacture}
      manuList={makers.data?.list?.map(({ mfrs }) => mfrs)}
      manuFault={makers.error ? t('deliveryReport.getMonitorManufactorFail') : undefined}
      isBusy={isBusy}
      fault={fault}
      onEdit={() => setFault(undefined)}
      onStateChange={(isSaved, item) => (isSaved ? run(item) : onClosed())}
    />
  );
}

type Props = {
  network: NetworkRecord;
  /** Whether the report shows cameras. */
  isShown: boolean;
};

/**
 * Lists the cameras that the user has entered for the report. He can add, change and delete them. `isShown`: the report
 * shows cameras. If it doesn't, a note says so.
 */
export function CameraRows({ network, isShown }: Props) {
  // Undefined: no sheet. `{}`: a new camera. A listed row: that camera is changed.
  const [openCamera, setOpenCamera] = useState<Partial<MonitorDeviceRow>>();
  const query = useRead(partKey(network, 'cameras'), async () =>
    (await readRows(network, reportLists.cameras)).map(toScreenRow),
  );
  // Stays false while the list is still loading or is empty: with the switch off, two cameras
  // bring up the note, none don't.
  const isLeftOut = !isShown && !!query.data?.length;
  return (
    <Rows title={t('deliveryReport.cameras')} note={isLeftOut ? t('deliveryReport.camerasLeftOut') : undefined}>
      <Reading query={query} failure={t('deliveryReport.getMonitorListFail')}>
        {(monitorDevList) =>
          monitorDevList.map((row) => (
            <Row
              key={row.id}
              title={`${row.manufacture} ${row.productClass}`}
              note={[typeLabel(row.productType), row.remark].filter(Boolean).join(' · ')}
              value={t('SetSceneResult.APUnit', { count: row.count })}
              onPress={() => setOpenCamera(row)}
            />
          ))
        }
      </Reading>
      <Row icon="jia" title={t('deliveryReport.addCamera')} arrow={false} onPress={() => setOpenCamera({})} />
      {openCamera ? <CameraSheet network={network} row={openCamera} onClosed={() => setOpenCamera(undefined)} /> : null}
    </Rows>
  );
}
