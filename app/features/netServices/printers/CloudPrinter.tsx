/*
 * Reads a network's printers and shows them as rows or, if there are none, an introduction with a
 * button to add the first. Adding, editing and testing happen on other screens, which get
 * `refreshData` so that this list can be renewed after a change. Deleting and sharing run from
 * here, through `removal` and `share`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import { useProgramInUse } from '../useProgramInUse';
import { PrinterRows } from './PrinterRows';
import { printerInfoOf } from './printerForm';
import { usePrinterShare } from './usePrinterShare';
import { usePrinters } from './usePrinters';

/**
 * Illustrates the empty page. A chain has one link fewer than it has nodes: here radio and cable
 * connect phone, cloud and printer.
 */
const picture: Drawing = {
  kind: 'chain',
  links: ['radio', 'cable'],
  nodes: [
    { icon: 'phone01', label: 'picture.phone' },
    { icon: 'jiyunduan', label: 'components.cloud' },
    { icon: 'printer', label: 'utils.printer' },
  ],
};

/**
 * Lists a network's printers, which the user adds, edits, tests and deletes here. He can share a link by which
 * visitors print on them.
 */
export default function CloudPrinter({ route }: ScreenProps<'CloudPrinter'>) {
  const words = (key: string) => I18n.t(`CloudPrinter.${key}`);
  const { network } = route.params;
  useHeader({ title: words('mainTitle'), subtitle: network.networkName });
  // Until the list has been read, `query.data` is undefined, and so is what `useProgramInUse` gets
  // below. That keeps "not known yet" apart from false, which stands for an empty list.
  const { query, removal } = usePrinters(network);
  const { share, isOpening, sheets } = usePrinterShare(network, query.isFetching);
  // On the network's page, printing is marked as in use from the first printer on, and no longer after the last.
  useProgramInUse(network, query.data && query.data.length > 0);
  // Shared by the screens opened from here. `void` drops the promise, since those who call
  // `refreshData` don't wait for the new list.
  const flow = { network, refreshData: () => void query.refetch() };
  const addPrinter = () => navigate('ConfigCloudPrinter', { ...flow, isEdit: false });
  // Only an outright false takes away adding and deleting; any other answer leaves them. Testing
  // and editing are offered either way, and the form itself turns read-only where the user may
  // only look.
  const mayChange = mayWrite(network) !== false;
  // The share button needs at least one printer, so the foot is missing while the list is empty or
  // still unread. `sheets` belongs to `usePrinterShare` and has to stay rendered here for its
  // sheets to appear.
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={flow.refreshData}
      foot={
        query.data?.length ? (
          <Button
            type="primary"
            loading={isOpening}
            icon={<Iconfont name="share" size={20} color={Colors.bg3} />}
            onPress={share}
          >
            {words('sharePrinterUrl')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        query={query}
        failure={words('couldNotRead')}
        isEmpty={({ length }) => !length}
        empty={
          <Empty
            picture={<Picture source={picture} />}
            title={words('whatIsCloudPrinter')}
            text={words('introduction')}
            action={words('addFirstPrinter')}
            onAction={mayChange ? addPrinter : undefined}
          />
        }
      >
        {(printers) => (
          <PrinterRows
            head={
              <View style={styles.head}>
                <Text role="heading" style={styles.title}>
                  {words('alreadyPrinter')}
                </Text>
                {mayChange ? (
                  <Press onPress={addPrinter} reach={12} style={styles.add}>
                    <Iconfont name="plus" size={20} color={Colors.primary5} />
                    <Text style={styles.word}>{words('addPrinter')}</Text>
                  </Press>
                ) : null}
              </View>
            }
            printers={printers}
            onTest={(printer) => navigate('TestPrinter', { ...flow, printerInfo: printerInfoOf(printer) })}
            onEdit={(printer) => navigate('ConfigCloudPrinter', { ...flow, isEdit: true, printerData: printer })}
            onDelete={mayChange ? removal.run : undefined}
          />
        )}
      </Reading>
      {sheets}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  title: { ...type.header, flex: 1 },
  add: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  word: { ...type.label, color: Colors.primary5 },
});
