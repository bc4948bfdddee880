import { type ReactElement, useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { Tabs } from '#/components/screen/Tabs';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { macKey } from '#/core/helpers/mac';
import { clientName, transformStaInfo } from '#/core/helpers/staInfo';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { MIN_CLIENTS_TO_SEARCH, searchClients } from '#/model/clients/searchClients';
import { entryOf, limitOf, type MacEntry } from '#/model/clients/staFilter';
import { checkBlackName } from '#/model/validators';
import { ClientRow } from './ClientRow';
import { isWireless } from './display';
import { useClients } from './reads';

type Props = ScreenProps<'StaBlackWhiteAdd'>;

/** A whole MAC, or the three bytes of a maker. */
const isAddress = (mac: string) => /^(?:[\da-f]{6}|[\da-f]{12})$/i.test(mac.replace(/[.:\s-]/g, ''));

/**
 * Lets the user add clients to a block or allow list: those that may not join a Wi-Fi, or the only ones that may. He
 * chooses them among those on the network, or types an address.
 */
export default function StaBlackWhiteAdd({ route }: Props) {
  const t = I18n.t;
  const { macList, callBack } = route.params;
  const [tab, setTab] = useState<'clients' | 'typed'>('clients');
  const tabs = (
    <Tabs
      value={tab}
      onChange={setTab}
      tabs={[
        { value: 'clients', label: t('StaBlackWhiteAdd.tab1') },
        { value: 'typed', label: t('StaBlackWhiteAdd.tab2') },
      ]}
    />
  );
  const add = (entries: MacEntry[]) => {
    callBack(entries);
    back(route);
  };
  const [listedMacs] = useState(() => new Set(macList.map(({ mac }) => macKey(mac))));
  const AddForm = tab === 'clients' ? ChooseClients : TypeAddress;
  return <AddForm {...{ route, tabs, add, listedMacs }} />;
}

type AddFormProps = Pick<Props, 'route'> & {
  tabs: ReactElement;
  add: (entries: MacEntry[]) => void;
  /** The MACs that are already on the list. */
  listedMacs: Set<string>;
};

/**
 * Lists the clients on Wi-Fi that aren't on the block or allow list yet, so that the user can mark some and add them.
 */
function ChooseClients({ route, tabs, add, listedMacs }: AddFormProps) {
  const t = I18n.t;
  const { network, fromNimbo, limit, ssidName } = route.params;
  const limitNum = limitOf(limit);
  const [searchText, setSearchText] = useState('');
  const [markedMacs, setMarkedMacs] = useState<string[]>([]);
  useHeader({ title: t('StaBlackWhiteAdd.title'), onBack: useWayBack(route, markedMacs.length > 0) });
  const query = useClients(network, fromNimbo);
  const allClients = query.data?.staList;
  const addableClients = useMemo(() => {
    const mayAdd = (client: StaInfo) =>
      isWireless(transformStaInfo(client, fromNimbo)) && !listedMacs.has(macKey(client.mac));
    const isOnThisWifi = ({ ssid }: StaInfo) => Number(ssid === ssidName);
    // Clients of this Wi-Fi come first: an allow list without them would disconnect them.
    return (allClients?.filter(mayAdd) ?? []).sort((a, b) => isOnThisWifi(b) - isOnThisWifi(a));
  }, [allClients, fromNimbo, listedMacs, ssidName]);
  const mark = (ids: (string | number)[]) => {
    const room = limitNum - listedMacs.size;
    if (ids.length > room) toast.showCenterTips(t('StaBlackWhiteDetail.outRange', { limitNum }));
    setMarkedMacs(ids.slice(0, room).map(String));
  };
  const confirm = () => {
    const markedClients = addableClients.filter(({ mac }) => markedMacs.includes(mac));
    add(markedClients.map((client) => entryOf(client.mac, clientName(client, fromNimbo))));
  };
  const isLong = addableClients.length > MIN_CLIENTS_TO_SEARCH || !!searchText;
  return (
    <Screen
      top={
        <>
          {tabs}
          {isLong ? (
            <SearchField
              value={searchText}
              onChangeText={setSearchText}
              placeholder={t('netInfo.searchClients', { count: addableClients.length })}
              style={styles.search}
            />
          ) : null}
        </>
      }
      scroll={!isLong}
      foot={
        <Button type="primary" disabled={!markedMacs.length} onPress={confirm}>
          {markedMacs.length ? t('StaBlackWhiteAdd.addCount', { count: markedMacs.length }) : t('common.add')}
        </Button>
      }
    >
      {addableClients.length ? (
        <MultiSelectList
          items={searchClients(addableClients, fromNimbo, searchText)}
          idOf={({ mac }) => mac}
          marked={markedMacs}
          onChange={mark}
          // With `null`, the list scrolls by itself, with nothing above it. With `undefined`, the page scrolls.
          above={isLong ? null : undefined}
        >
          {(client, choice) => <ClientRow client={client} fromNimbo={fromNimbo} note={client.ssid} {...choice} />}
        </MultiSelectList>
      ) : (
        <Reading query={query} failure={t('netInfo.clientsNotRead')}>
          {() => (
            <Empty
              icon="account-multiple"
              title={t('StaBlackWhiteAdd.nobody')}
              text={t('StaBlackWhiteAdd.nobodyText')}
            />
          )}
        </Reading>
      )}
    </Screen>
  );
}

/** Shows a form for the MAC address and the name of a client that the user adds to a block or allow list. */
function TypeAddress({ route, tabs, add, listedMacs }: AddFormProps) {
  const t = I18n.t;
  const [mac, setMac] = useState('');
  const [name, setName] = useState('');
  useHeader({ title: t('StaBlackWhiteAdd.title'), onBack: useWayBack(route, !!(mac || name).trim()) });
  const [isChecked, setChecked] = useState(false);
  const listedError = listedMacs.has(macKey(mac)) ? t('StaBlackWhiteAdd.listed') : '';
  const macError = isAddress(mac) ? listedError : t('StaBlackWhiteAdd.macRule');
  const nameError = name.trim() ? checkBlackName(name) : '';
  const confirm = () => {
    setChecked(true);
    if (!macError && !nameError) add([entryOf(mac, name)]);
  };
  return (
    <Screen
      top={tabs}
      foot={
        <Button type="primary" onPress={confirm}>
          {t('common.add')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t('netInfo.macAddr')}
          required
          help={t('StaBlackWhiteAdd.macHelp')}
          error={isChecked ? macError : undefined}
        >
          <Input
            value={mac}
            onChangeText={setMac}
            placeholder="A4:5E:60:12:34:56"
            autoCapitalize="none"
            autoCorrect={false}
          />
        </Field>
        <Field label={t('StaBlackWhiteAdd.name')} error={isChecked ? nameError : undefined}>
          <Input value={name} onChangeText={setName} maxLength={32} onSubmitEditing={confirm} returnKeyType="done" />
        </Field>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ search: { paddingVertical: space.m } });
