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

type Work = (printer: CloudPrinterEntry) => void;
type RowsProps = ComponentProps<typeof Rows>;

type Props = Pick<RowsProps, 'title' | 'head'> & {
  printers: CloudPrinterEntry[];
  onTest: Work;
  onEdit: Work;
  onDelete: Work;
};

export function PrinterRows({ printers, onTest, onEdit, onDelete, ...card }: Props) {
  const t = I18n.t;
  const [selected, select] = useState<CloudPrinterEntry>();
  const askToDelete = (printer: CloudPrinterEntry) =>
    ask({
      title: t('createNet2.alertTitle'),
      message: t('CloudPrinter.delConfirm', { printerName: printer.label }),
      buttons: [
        { text: t('CloudPrinter.cancel'), style: 'cancel' },
        { text: t('CloudPrinter.confirm'), style: 'danger', onPress: () => onDelete(printer) },
      ],
      closeOnBackdrop: true,
    });
  const act = (name: string, actName: string, work: Work) => ({
    act: name,
    actName: t(`CloudPrinter.${actName}`),
    actFunc: () => selected && work(selected),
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
              onPress={() => select(printer)}
            />
          );
        })}
      </Rows>
      <ActionListSheet
        visible={!!selected}
        onClosed={() => select(undefined)}
        actList={[
          act('printTest', 'testPrinter', onTest),
          act('editPrinter', 'editPrinter', onEdit),
          act('delPrinter', 'deletPrinter', askToDelete),
        ]}
      />
    </>
  );
}
