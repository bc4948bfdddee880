import { useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { ToolTile } from '#/components/screen/ToolTile';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { back, navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import { mayWrite } from '#/model/share/isShared';
import { PrinterRows } from './PrinterRows';
import { printerInfoOf } from './printerForm';
import { usePrinterShare } from './usePrinterShare';
import { usePrinters } from './usePrinters';

/** `updateApplyStatus`: called in the home editions when the last printer is gone. */
type Props = Pick<SceneCardProps, 'network' | 'fromNimbo'> &
  Partial<Pick<SceneCardProps, 'navigation' | 'toggleLoadingModal' | 'updateApplyStatus'>>;

type HostRoute = { name: string; params?: { loadData?: () => void } };

const {
  evClickRomateOfficeAddPrinter: addEvent,
  evClickRomateOfficeEditPrinter: editEvent,
  evClickRomateOfficeDelPrinter: deleteEvent,
  evClickRomateOfficeTestPrinter: testEvent,
  evClickRomateOfficeSharePrinter: shareEvent,
} = eventRecords;

/**
 * Lists a network's printers, which the user adds, edits, tests, deletes and shares here. It is a part of the
 * network's page, where it marks cloud printing as no longer in use once there are none.
 */
export function PrinteManage({ network, fromNimbo, toggleLoadingModal, updateApplyStatus }: Props) {
  const t = I18n.t;
  const hostRoute = useRoute() as HostRoute;
  const { query, removal } = usePrinters(network);
  const track = (event: typeof addEvent) => trackEvent(event, {}, { network, fromNimbo });
  const { share, isOpening, sheets } = usePrinterShare(network, query.isFetching, () => track(shareEvent));

  const isEmpty = query.isSuccess && query.isFetchedAfterMount && !query.isFetching && !query.data.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each list that was read
  useEffect(() => {
    if (!isEmpty) return;
    // The home editions don't mark what is in use. There, the page around this component is told.
    if (Constant.isHomeApp()) updateApplyStatus?.({});
    else closeCheckedScene();
  }, [isEmpty]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: as long as a printer is being deleted
  useEffect(() => {
    if (!removal.isBusy) return;
    toggleLoadingModal?.(t('sceneApply.closeing'));
    return () => toggleLoadingModal?.('');
  }, [removal.isBusy]);

  const refreshData = () => void query.refetch();
  const flow = { network, refreshData, backPage: hostRoute.name };
  const addPrinter = () => {
    track(addEvent);
    const successCallback = (editor: { key: string }) => {
      back(editor);
      refreshData();
    };
    navigate('ConfigCloudPrinter', { ...flow, isEdit: false, successCallback });
  };
  const deletePrinter: typeof removal.run = (printer) => {
    track(deleteEvent);
    removal.run(printer);
  };
  const mayChange = mayWrite(network) !== false;
  return (
    <>
      <Text role="heading" style={styles.heading}>
        {t('NetSceneSmart.schemeConfig')}
      </Text>
      <Card title={t('sceneApply.printerManage')}>
        <View style={styles.tools}>
          <ToolTile
            icon="plus"
            label={t('CloudPrinter.addPrinter')}
            disabled={!mayChange}
            onPress={addPrinter}
            style={styles.tool}
          />
          <ToolTile
            icon="share"
            label={t('sceneApply.sharePinterLink')}
            disabled={isOpening}
            onPress={share}
            style={styles.tool}
          />
        </View>
      </Card>
      <Reading query={query} failure={t('CloudPrinter.couldNotRead')} isEmpty={({ length }) => !length}>
        {(printers) => (
          <PrinterRows
            title={t('sceneApply.alreadyAdd')}
            printers={printers}
            onTest={(printer) => {
              track(testEvent);
              const { loadData } = hostRoute.params ?? {};
              navigate('TestPrinter', { ...flow, loadData, printerInfo: printerInfoOf(printer) });
            }}
            onEdit={(printer) => {
              track(editEvent);
              navigate('ConfigCloudPrinter', { ...flow, isEdit: true, printerData: printer });
            }}
            onDelete={mayChange ? deletePrinter : undefined}
          />
        )}
      </Reading>
      {sheets}
    </>
  );
}

const styles = StyleSheet.create({
  heading: { ...type.label, color: Colors.text2, marginLeft: space.xs },
  tools: { flexDirection: 'row' },
  tool: { flex: 1 },
});
