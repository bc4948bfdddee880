/*
 * Shows the outcome of adding a printer, as the route's parameters report it. The header's back,
 * the phone's back button and the link in the foot share `endFlow`, so the flow ends in the same
 * way whichever the user takes. The main button goes on instead: to the test page after a success,
 * to the previous page after a failure.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { goBackToPage } from '#/core/helpers/goBack';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { usePrinter } from './usePrinters';

const LIST_PAGE = 'CloudPrinter';

/**
 * Says whether a printer was added. If so, lists its settings and offers a test page; if not, gives advice and leads
 * back to the form. Closing this page leads to where the user began to add the printer: to `backPage` or, without it,
 * to the list of printers.
 */
export default function AddPrinterResult({ route }: ScreenProps<'AddPrinterResult'>) {
  const t = I18n.t;
  const words = (key: string) => t(`AddPrinterResult.${key}`);
  const fieldName = (key: string) => t(`ConfigCloudPrinter.${key}`);
  // Without `addSuccess` the page reports a success. Without `linkModeList` no connection can be
  // found, and its row then shows the text for an unset value.
  const { network, isEdit, addSuccess = true, linkModeList = [] } = route.params;
  const { refreshData, backPage, loadData } = route.params;
  const printerInfo = usePrinter(network, route.params.printerInfo);

  const endFlow = () => {
    // `loadData` tells the network's page that printing is in use, `refreshData` renews the list of printers.
    if (backPage) loadData?.();
    // Without `backPage` the way leads to the list of printers, which `refreshData` then renews.
    goBackToPage(undefined, backPage ?? LIST_PAGE);
    refreshData?.();
  };
  useHeader({ title: fieldName(isEdit ? 'title2' : 'title1'), subtitle: network.networkName, onBack: endFlow });
  useBackButton(endFlow);

  const testOrCorrect = () => {
    if (!addSuccess) return back(route);
    // The callbacks and `backPage` go along, so the test page has the same means to end the flow
    // as `endFlow` has here.
    navigate('TestPrinter', { network, printerInfo, refreshData, backPage, loadData });
  };

  // A missing index becomes -1, which finds no entry, so `mode` is undefined. Index 0 stays valid,
  // because `??` replaces only null and undefined.
  const mode = linkModeList[printerInfo.linkModeIndex ?? -1];
  // The share name applies only to a shared connection, so there are six rows with one and five
  // otherwise. An empty value counts as unset, just like a missing one. Each label is also its
  // row's key, so labels have to differ.
  const details: { label: string; value?: string }[] = [
    { label: fieldName('labelName'), value: printerInfo.labelName },
    { label: fieldName('productClass'), value: printerInfo.productClass },
    { label: mode?.modeIpName ?? '', value: printerInfo.printerIp },
    ...(mode?.isShared ? [{ label: fieldName('shareName'), value: printerInfo.printerSharedName }] : []),
    { label: fieldName('linkMode'), value: mode?.name },
    { label: fieldName('position'), value: printerInfo.position },
  ];
  return (
    <Screen
      foot={
        <View style={styles.foot}>
          <Button type="primary" onPress={testOrCorrect}>
            {words(addSuccess ? 'printTestPage' : 'gotoCheck')}
          </Button>
          <Press onPress={endFlow} reach={8} style={styles.end}>
            <Text style={styles.link}>{words(addSuccess ? 'confirm' : 'giveUp')}</Text>
            <Iconfont name="youbian" size={20} color={Colors.primary5} />
          </Press>
        </View>
      }
    >
      <Card>
        <View role="status" style={styles.verdict}>
          <Iconfont
            name={addSuccess ? 'chenggong' : 'alert-circle-outline'}
            size={64}
            color={addSuccess ? Colors.success5 : Colors.danger5}
          />
          <Text role="heading" style={styles.title}>
            {words(addSuccess ? 'addSuccess' : 'addFail')}
          </Text>
        </View>
      </Card>
      {addSuccess ? (
        <Rows>
          {details.map(({ label, value }) => (
            <Row key={label} title={label} value={value || t('SetSceneResult.unsetting')} />
          ))}
        </Rows>
      ) : (
        <Rows title={words('suggestTitle')}>
          {['suggestion1', 'suggestion2', 'suggestion3'].map((key) => (
            <Row key={key} title={words(key)} />
          ))}
        </Rows>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  verdict: { alignItems: 'center', gap: space.m, paddingVertical: space.s },
  title: { ...type.title, textAlign: 'center' },
  foot: { gap: space.m },
  end: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  link: { ...type.label, color: Colors.primary5 },
});
