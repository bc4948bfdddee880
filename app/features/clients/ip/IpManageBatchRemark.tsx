import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Empty } from '#/components/screen/Empty';
import { Input } from '#/components/screen/Input';
import { LongRows } from '#/components/screen/LongRows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { hairline, space, type } from '#/components/theme';
import { useUnlessEdited } from '#/core/changes/useUnlessEdited';
import { useWrite } from '#/core/changes/useWrite';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { CellClient } from './ipCells';
import { MAX_NAME_LENGTH, nameAddresses, setKinds } from './nameAddresses';
import { WordButton } from './WordButton';

type Line = CellClient & { key: string; name: string; kind?: string };
type SavedValues = Partial<Pick<Line, 'name' | 'kind'>>;

/** Lists clients with their IP addresses, so that the user can name many at once and choose what kind of device each one is. */
export default function IpManageBatchRemark({ route }: ScreenProps<'IpManageBatchRemark'>) {
  const t = I18n.t;
  const { network, ipGroupType, staIplist, allStaType, reloadFunc } = route.params;
  const isStatic = ipGroupType === 'static';
  const [firstLines] = useState(() =>
    staIplist.flatMap(({ ip, staList }) =>
      staList.map((client, index): Line => {
        const { clientAlias: name = '', clientType: kind } = client;
        return { ...client, ip, key: `${ip} ${client.mac ?? index}`, name, kind };
      }),
    ),
  );
  const [lines, setLines] = useState(firstLines);
  const onBack = useWayBack(route, lines !== firstLines);
  useHeader({ title: t('IpManageDetail.onekeyCommit'), subtitle: network.networkName, onBack });
  /** What the cloud is known to have. It is not sent again. */
  const savedValues = useRef(new Map<string, SavedValues>(firstLines.map((line) => [line.key, line]))).current;
  const noteSaved = (key: string, values: SavedValues) => savedValues.set(key, { ...savedValues.get(key), ...values });
  /** The line whose kind the user is choosing. */
  const [lineToSort, setLineToSort] = useState<Line>();
  const edit = ({ key }: Line, change: Partial<Line>) =>
    setLines((currentLines) => currentLines.map((line) => (line.key === key ? { ...line, ...change } : line)));

  /** Sends the changed names to the cloud, then the changed kinds. What it is known to have isn't sent again. */
  const save = useWrite(
    async () => {
      const renamedLines = lines
        .filter(({ key, name }) => name.trim() !== savedValues.get(key)?.name)
        .map((line) => ({ ...line, name: line.name.trim() }));
      const linesWithNewKind = lines.filter(({ key, kind, mac }) => mac && kind && kind !== savedValues.get(key)?.kind);
      try {
        for (const { key } of renamedLines) noteSaved(key, { name: undefined });
        await nameAddresses(network, renamedLines, isStatic, ({ key, name }) => noteSaved(key, { name }));
        if (!linesWithNewKind.length) return;
        const kinds = linesWithNewKind.map(({ mac = '', kind: clientType = '' }) => {
          const clientClass = allStaType.find(({ deviceType }) => deviceType === clientType)?.deviceClass;
          return { mac, clientClass, clientType };
        });
        for (const { key } of linesWithNewKind) noteSaved(key, { kind: undefined });
        await setKinds(network, kinds);
        for (const { key, kind } of linesWithNewKind) noteSaved(key, { kind });
      } finally {
        // Some names may have been saved before one was refused.
        reloadFunc();
      }
    },
    [],
    useUnlessEdited(() => {
      toast.success(t('IpManager.saveSuccess'));
      back(route);
    }, lines),
  );
  const kindOf = ({ kind }: Line) => allStaType.find(({ deviceType }) => deviceType === kind)?.remark;
  return (
    <Screen
      scroll={false}
      foot={
        lookOnlyNote(network) ?? (
          <Button type="primary" loading={save.isBusy} disabled={!lines.length} onPress={save.run}>
            {t('common.save')}
          </Button>
        )
      }
    >
      <LongRows
        data={lines}
        keyExtractor={({ key }) => key}
        ListEmptyComponent={<Empty icon="account-multiple" title={t('IpManageBatchRemark.nobody')} />}
        renderRow={(line) => (
          <View style={styles.line}>
            <View style={styles.head}>
              <View style={styles.address}>
                <Text style={type.label}>{line.ip}</Text>
                {line.mac ? <Text style={type.note}>{macText(line.mac)}</Text> : null}
              </View>
              {line.mac ? (
                <WordButton
                  text={kindOf(line) ?? t('IpManageBatchRemark.staType')}
                  onPress={() => setLineToSort(line)}
                />
              ) : null}
            </View>
            <Input
              value={line.name}
              onChangeText={(name) => edit(line, { name })}
              placeholder={t('IpManageBatchRemark.staName')}
              accessibilityLabel={labelled(t('IpManageBatchRemark.staName'), line.ip)}
              maxLength={MAX_NAME_LENGTH}
            />
          </View>
        )}
      />
      <ListPickerModal
        isOpen={!!lineToSort}
        modalTitle={t('IpManageBatchRemark.selectStaTypeTitle')}
        initItem={lineToSort && kindOf(lineToSort)}
        dataList={allStaType.map(({ remark = '' }) => remark)}
        onCloseModal={(confirmed, choice) => {
          const kind = allStaType.find(({ remark }) => remark === choice?.selectChannel)?.deviceType;
          if (confirmed && kind && lineToSort) edit(lineToSort, { kind });
          setLineToSort(undefined);
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  line: { ...hairline, marginHorizontal: space.l, paddingVertical: space.m, gap: space.s },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  address: { flex: 1, minWidth: 0, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s },
});
