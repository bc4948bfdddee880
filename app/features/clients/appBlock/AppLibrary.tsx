import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { useWayBack } from '#/components/screen/useWayBack';
import { size, space } from '#/components/theme';
import { CompareTwoObj } from '#/core/helpers/data';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { readAppTree } from '#/model/clients/appPolicies';
import { type AppRow, rowsOf, searchApps, toggleApps } from './appRows';

/**
 * Lets the user choose applications from those that the gateway can recognise. They are sorted into kinds, which can be
 * unfolded and chosen as a whole.
 */
export default function AppLibrary({ route }: ScreenProps<'AppLibrary'>) {
  const t = I18n.t;
  const { network, fromNimbo, blockAppNameList, cb: takeOver } = route.params;
  const [chosenNames, setChosenNames] = useState(blockAppNameList);
  const [searchText, setSearchText] = useState('');
  const [openKeys, setOpenKeys] = useState<string[]>([]);
  const clear = () => askToConfirm(t('appBlock.clearAllSelectedTip'), () => setChosenNames([]));
  useHeader({
    title: t('appBlock.appList'),
    onBack: useWayBack(route, !CompareTwoObj([...chosenNames].sort(), [...blockAppNameList].sort())),
    right: { label: t('appBlock.clearAll'), disabled: !chosenNames.length, onPress: clear },
  });
  const query = useRead(['appLibrary', network.lnid, `${fromNimbo}`], () => readAppTree(network, fromNimbo));
  const isSearching = !!searchText.trim();
  const rows = rowsOf(searchApps(query.data ?? [], searchText), (key) => isSearching || openKeys.includes(key));
  const openOrClose = ({ key }: AppRow) =>
    setOpenKeys(openKeys.includes(key) ? openKeys.filter((openKey) => openKey !== key) : [...openKeys, key]);
  const confirm = () => {
    takeOver(chosenNames);
    back(route);
  };
  /**
   * Shows an application, or a kind of applications with how many of them are chosen. A press chooses it or takes it
   * back.
   */
  const renderRow = (row: AppRow) => {
    const count = row.apps.filter((name) => chosenNames.includes(name)).length;
    const isOpen = openKeys.includes(row.key);
    return (
      <Row
        title={row.name}
        value={row.isKind && count ? `${count}/${row.apps.length}` : undefined}
        several
        chosen={count === row.apps.length}
        onPress={() => setChosenNames(toggleApps(chosenNames, row.apps))}
        style={{ paddingLeft: space.l + row.depth * space.xl }}
        control={
          row.isKind && !isSearching ? (
            <Press
              aria-label={t(isOpen ? 'appBlock.fold' : 'appBlock.unfold', { name: row.name })}
              aria-expanded={isOpen}
              onPress={() => openOrClose(row)}
              style={styles.unfold}
            >
              <Iconfont name={isOpen ? 'chevron-up' : 'chevron-down'} />
            </Press>
          ) : undefined
        }
      />
    );
  };
  return (
    <Screen
      scroll={false}
      top={
        <SearchField
          value={searchText}
          onChangeText={setSearchText}
          placeholder={t('appBlock.inputAppKeyword')}
          style={styles.search}
        />
      }
      foot={
        query.data
          ? [
              <Button
                key="chosen"
                disabled={!chosenNames.length}
                onPress={() => navigate('AppLibrarySelected', { blockAppNameList: chosenNames, cb: setChosenNames })}
              >
                {t('appBlock.showSelectedDetail', { count: chosenNames.length > 99 ? '99+' : chosenNames.length })}
              </Button>,
              <Button key="done" type="primary" onPress={confirm}>
                {t('appBlock.selectOk')}
              </Button>,
            ]
          : undefined
      }
    >
      <Reading query={query} failure={t('appBlock.libraryNotRead')}>
        {() => (
          <LongRows
            key={searchText}
            data={rows}
            keyExtractor={({ key }) => key}
            extraData={chosenNames}
            ListEmptyComponent={<Empty icon="fangdajing" title={t('appBlock.noAppFound')} />}
            renderRow={renderRow}
          />
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { paddingBottom: space.m },
  unfold: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
