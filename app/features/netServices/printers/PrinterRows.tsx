import { type ComponentProps, useState } from 'react';
import { Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActionListSheet } from '#/components/overlay/ActionListSheet';
import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { CloudPrinterEntry } from '#/services/cloud/printers';

type PrinterAction = (printer: CloudPrinterEntry) => void;
type RowsProps = ComponentProps<typeof Rows>;

type Props = Pick<RowsProps, 'title' | 'head'> & {
  printers: CloudPrinterEntry[];
  onTest: PrinterAction;
  onEdit: PrinterAction;
  /** Undefined if the user may only look. */
  onDelete?: PrinterAction;
};

/** Lists printers. A press on one opens a menu to test, edit or delete it; before it is deleted, the user is asked. */
export function PrinterRows({ printers, onTest, onEdit, onDelete, ...card }: Props) {
  const t = I18n.t;
  const [selectedPrinter, selectPrinter] = useState<CloudPrinterEntry>();
  const askToDelete = (printer: CloudPrinterEntry) =>
    ask({
      title: t('createNet2.alertTitle'),
      message: t('CloudPrinter.delConfirm', { printerName: printer.label }),
      buttons: [
        { text: t('CloudPrinter.cancel'), style: 'cancel' },
        { text: t('CloudPrinter.confirm'), style: 'danger', onPress: () => onDelete?.(printer) },
      ],
      closeOnBackdrop: true,
    });
  const menuEntry = (name: string, actName: string, action: PrinterAction) => ({
    act: name,
    actName: t(`CloudPrinter.${actName}`),
    actFunc: () => selectedPrinter && action(selectedPrinter),
  });
  return (
    <>
      <Rows {...card}>
        {printers.map((printer) => {
          const { id, label, model, location } = printer;
          const notes = [
            model && labelled(t('ConfigCloudPrinter.productClass'), model),
            location && labelled(t('ConfigCloudPrinter.position'), location),
          ].filter(Boolean);
          return (
            <Row
              key={id}
              icon="printerNew"
              title={
                <Text numberOfLines={1} style={type.row}>
                  {label}
                </Text>
              }
              note={
                notes.length ? (
                  <View>
                    {notes.map((note) => (
                      <Text key={note} numberOfLines={1} style={type.note}>
                        {note}
                      </Text>
                    ))}
                  </View>
                ) : undefined
              }
              right={<Iconfont name="hengdian" color={Colors.text3} />}
              arrow={false}
              onPress={() => selectPrinter(printer)}
            />
          );
        })}
      </Rows>
      <ActionListSheet
        visible={!!selectedPrinter}
        onClosed={() => selectPrinter(undefined)}
        actList={[
          menuEntry('printTest', 'testPrinter', onTest),
          menuEntry('editPrinter', 'editPrinter', onEdit),
          ...(onDelete ? [menuEntry('delPrinter', 'deletPrinter', askToDelete)] : []),
        ]}
      />
    </>
  );
}
