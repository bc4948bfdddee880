import { type ReactElement, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ask } from '#/components/overlay/ask';
import { askName } from '#/components/overlay/askName';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { Tabs } from '#/components/screen/Tabs';
import { askToLeave, useWayBack } from '#/components/screen/useWayBack';
import { size, space, type as texts, tones, unusable } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps, setParams } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { filterFor, limitOf, type MacEntry, type StaFilter, saveFilter } from '#/model/clients/staFilter';
import { staFilterKey } from '#/model/readKeys';
import { checkBlackName } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';
import { useFilters } from './reads';
import { summaryOf } from './summaryOf';

type Props = ScreenProps<'StaBlackWhiteDetail'>;

const isOui = ({ mac }: MacEntry) => mac.split(':').length === 3;

/**
 * Lets the user edit the block or allow list of a Wi-Fi: the clients that may not join it, or the only ones that may.
 * In the header, he can change to the list of another Wi-Fi, or to the one that holds for all Wi-Fis. If he may only
 * look, the clients are just listed.
 */
export default function StaBlackWhiteDetail({ route }: Props) {
  const t = I18n.t;
  const { network, fromNimbo, isGlobal, clickSsid, ssidList } = route.params;
  // `undefined` stands for the list for all Wi-Fis, so a Wi-Fi without a number gets an empty text.
  const wlanId = isGlobal ? undefined : (clickSsid?.wlanId ?? '');
  const [isChoosing, setChoosing] = useState(false);
  const [isEdited, setEdited] = useState(false);
  const onBack = useWayBack(route, isEdited);
  useHeader({
    title: isGlobal ? t('StaBlackWhiteDetail.defaultTitle') : (clickSsid?.ssidName ?? ''),
    subtitle: network.networkName,
    onBack,
    right: { label: t('StaBlackWhiteDetail.otherTarget'), icon: 'menu-down', onPress: () => setChoosing(true) },
  });
  const { isFetchedAfterMount, ...query } = useFilters(network, fromNimbo);
  const lookOnly = lookOnlyNote(network, fromNimbo);
  const isShown = (ssid?: Ssid) => (ssid ? !isGlobal && ssid.wlanId === clickSsid?.wlanId : isGlobal);
  const choose = (ssid?: Ssid) => {
    setChoosing(false);
    const open = () => setParams(route, { isGlobal: !ssid, clickSsid: ssid });
    if (isEdited && !isShown(ssid)) askToLeave(open);
    else open();
  };
  return (
    <>
      <ReadingScreen
        // The form keeps the first list that it gets, so it must not be one from an earlier visit.
        query={{ ...query, data: isFetchedAfterMount ? query.data : undefined }}
        failure={t('StaBlackWhiteList.notRead')}
        loading={<Skeleton />}
      >
        {(filters) => {
          const storedFilter = filterFor(filters, wlanId);
          return lookOnly ? (
            <ListedClients filter={storedFilter} foot={lookOnly} />
          ) : (
            <Editor key={`${wlanId}`} {...{ route, wlanId, setEdited, storedFilter }} />
          );
        }}
      </ReadingScreen>
      <ModalSheet
        isOpen={isChoosing}
        position="top"
        swipeToClose={false}
        label={t('StaBlackWhiteDetail.otherTarget')}
        onClosed={() => setChoosing(false)}
        style={styles.sheet}
      >
        <ScrollView style={styles.scroll} contentContainerStyle={styles.targets}>
          <Rows title={t('StaBlackWhiteList.baseSsid')}>
            {ssidList
              .filter((ssid) => ssid.wlanId !== undefined)
              .map((ssid) => (
                <Row key={ssid.wlanId} title={ssid.ssidName} chosen={isShown(ssid)} onPress={() => choose(ssid)} />
              ))}
          </Rows>
          <Rows title={t('StaBlackWhiteList.baseGlobal')}>
            <Row title={t('StaBlackWhiteList.globalSet')} chosen={isShown()} onPress={() => choose()} />
          </Rows>
        </ScrollView>
      </ModalSheet>
    </>
  );
}

/** Lists the clients of a block or allow list, for a user who may only look. `foot`: says so. */
const ListedClients = ({ filter, foot }: { filter: StaFilter; foot: ReactElement }) => (
  <Screen foot={foot}>
    {filter.macList.length ? (
      <Rows title={summaryOf(filter)}>
        {filter.macList.map((entry) => (
          <Row key={entry.mac} title={<Address entry={entry} />} />
        ))}
      </Rows>
    ) : (
      <Empty icon="account-multiple" title={summaryOf(filter)} />
    )}
  </Screen>
);

type EditorProps = Pick<Props, 'route'> & {
  wlanId?: string | number;
  storedFilter: StaFilter;
  setEdited: (isEdited: boolean) => void;
};

/**
 * Shows a form for a block or allow list: the clients that may not join a Wi-Fi, or the only ones that may. `wlanId`:
 * the number of the Wi-Fi; undefined for the list that holds for all Wi-Fis.
 */
function Editor({ route, wlanId, storedFilter, setEdited }: EditorProps) {
  const t = I18n.t;
  const { network, fromNimbo, isGlobal, clickSsid, templateId, limit } = route.params;
  const limitNum = limitOf(limit);
  // As it was on opening: other users may change it meanwhile.
  const [before] = useState(storedFilter);
  const [earlierSave] = useState({});
  const [filterType, setFilterType] = useState(storedFilter.type);
  const [clients, setClients] = useState(storedFilter.macList);
  /** The MACs that are marked for deletion, while the user chooses them. */
  const [markedMacs, setMarkedMacs] = useState<string[]>();
  const isEdited = filterType !== before.type || clients !== before.macList;
  useEffect(() => setEdited(isEdited), [isEdited, setEdited]);

  /** Saves the list of clients, and whether they are blocked or allowed. */
  const save = useWrite(
    async () => {
      trackEvent(eventRecords.evClickSaveBlackWhite, { isGlobal, type: filterType }, { network, fromNimbo });
      const target = { network, fromNimbo, wlanId, templateId };
      return saveFilter(target, before, { type: filterType, macList: clients }, earlierSave);
    },
    staFilterKey(network),
    ({ msg }) => {
      toast.success(msg);
      back(route);
    },
  );
  const onSave = () => {
    if (filterType === 'allow' && !clients.length) return tell('common.notice', t('StaBlackWhiteDetail.needOneWhite'));
    if (clients.length > limitNum) return void toast.showCenterTips(t('StaBlackWhiteDetail.outRange', { limitNum }));
    save.run();
  };

  const changeType = (nextType: StaFilter['type']) => {
    if (nextType === filterType) return;
    const isDeny = filterType === 'deny';
    if (clients.length) return void toast.showCenterTips(t(`StaBlackWhiteDetail.${isDeny ? 'tabTip1' : 'tabTip2'}`));
    ask({
      title: t('common.notice'),
      message: t(`StaBlackWhiteDetail.${isDeny ? 'tabTip3' : 'tabTip4'}`),
      buttons: [
        { text: t('StaBlackWhiteDetail.notChange'), style: 'cancel' },
        { text: t('StaBlackWhiteDetail.changeNow'), onPress: () => setFilterType(nextType) },
      ],
    });
  };
  const rename = (entry: MacEntry) =>
    askName({
      title: t('StaBlackWhiteDetail.changeMark'),
      name: entry.name,
      check: checkBlackName,
      onConfirm: (name) =>
        setClients((currentClients) =>
          currentClients.map((client) => (client.mac === entry.mac ? { ...client, name } : client)),
        ),
    });
  const remove = (macs: string[]) => {
    setClients((currentClients) => currentClients.filter(({ mac }) => !macs.includes(mac)));
    setMarkedMacs(undefined);
  };
  const add = () =>
    navigate('StaBlackWhiteAdd', {
      network,
      fromNimbo,
      macList: clients,
      limit,
      ssidName: isGlobal ? undefined : clickSsid?.ssidName,
      callBack: (newClients) => setClients((currentClients) => [...currentClients, ...newClients]),
    });

  const deleteText = `${t('common.deleteSelected')} (${markedMacs?.length})`;
  return (
    <Screen
      isLocked={save.isBusy}
      top={
        <Tabs
          value={filterType}
          onChange={changeType}
          tabs={[
            { value: 'deny', label: t('StaBlackWhiteDetail.tab1') },
            { value: 'allow', label: t('StaBlackWhiteDetail.tab2') },
          ]}
        />
      }
      foot={
        markedMacs ? (
          <Button type="danger" disabled={!markedMacs.length} onPress={() => remove(markedMacs)}>
            {deleteText}
          </Button>
        ) : (
          <Button type="primary" loading={save.isBusy} onPress={onSave}>
            {t('common.save')}
          </Button>
        )
      }
    >
      <View style={styles.head}>
        <Text style={styles.tip}>
          {t(filterType === 'deny' ? 'StaBlackWhiteDetail.blackTip' : 'StaBlackWhiteDetail.whiteTip')}
          {filterType === 'allow' ? <Text style={styles.warning}> {t('StaBlackWhiteDetail.whiteTip2')}</Text> : null}
        </Text>
        <Press
          reach={12}
          disabled={clients.length < 2}
          onPress={() => setMarkedMacs(markedMacs ? undefined : [])}
          style={clients.length < 2 && unusable}
        >
          <Text style={styles.action}>{t(markedMacs ? 'common.complete' : 'common.betDelete')}</Text>
        </Press>
      </View>
      {markedMacs ? (
        <MultiSelectList
          items={clients}
          idOf={({ mac }) => mac}
          marked={markedMacs}
          onChange={(ids) => setMarkedMacs(ids.map(String))}
        >
          {(entry, mark) => <Row title={<Address entry={entry} />} lineStyle={styles.client} {...mark} />}
        </MultiSelectList>
      ) : (
        <Rows>
          {clients.map((entry) => (
            <Row
              key={entry.mac}
              title={<Address entry={entry} />}
              lineStyle={styles.client}
              control={
                <View style={styles.icons}>
                  <IconPress icon="pencil" label={t('StaBlackWhiteDetail.changeMark')} onPress={() => rename(entry)} />
                  <IconPress icon="delete" label={t('common.delete')} onPress={() => remove([entry.mac])} />
                </View>
              }
            />
          ))}
          {clients.length < limitNum ? (
            <Row icon="plus" iconColor={Colors.primary5} title={t('StaBlackWhiteDetail.addMac')} onPress={add} />
          ) : null}
        </Rows>
      )}
    </Screen>
  );
}

const Address = ({ entry }: { entry: MacEntry }) => (
  <View>
    <View style={styles.address}>
      <Text style={texts.row}>{macText(entry.mac)}</Text>
      {isOui(entry) ? <StatusBadge text="OUI" /> : null}
    </View>
    {entry.name ? <Text style={texts.note}>{entry.name}</Text> : null}
  </View>
);

const IconPress = ({ icon, label, onPress }: { icon: string; label: string; onPress: () => void }) => (
  <Press aria-label={label} onPress={onPress} style={styles.icon}>
    <Iconfont name={icon} size={20} color={Colors.text2} />
  </Press>
);

const styles = StyleSheet.create({
  sheet: { backgroundColor: Colors.bg1 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  targets: { padding: space.l, gap: space.m },
  head: { alignItems: 'flex-start', gap: space.m },
  tip: { ...texts.text, color: Colors.text2 },
  warning: { color: tones.warning.text },
  action: { ...texts.label, color: Colors.primary5 },
  // As tall with a checkbox as with icons: the rows stay in place when the user begins to mark them.
  client: { minHeight: size.touch + 2 * 10 + StyleSheet.hairlineWidth },
  icons: { flexDirection: 'row', marginRight: -space.m },
  icon: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  address: { flexDirection: 'row', alignItems: 'center', gap: space.s },
});
