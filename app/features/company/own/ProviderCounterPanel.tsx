/*
 * Turns a list of counters into tiles and joins each with its number, which comes from the store
 * under the counter's `key`. The list sets the order, titles, units and pages, while the store
 * supplies only the counts. Until the counts are there, the card shows just its title.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { push } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { type Counter, counterPage } from './counters';

/**
 * The names are the counters' keys; a key that is missing here gets the icon `myclient`.
 */
const icons: Record<string, string> = {
  managerCustomerCount: 'myclient',
  memberCount: 'mystaff',
  customerCount: 'customerlibrary',
  totalSales: 'yeji',
};

const open = (counter: Counter) => {
  // Undefined if the page lies outside the cloud; a press then opens nothing.
  const url = counterPage(getNimbo4Url(), counter);
  if (url) push('OvraViewCommon', { title: counter.title, url, key: counter.role });
};

type Props = { provideList?: Counter[]; headTitle?: string };

/** Shows how many customers, staff and sales the user has. Each number opens its page. */
export function ProviderCounterPanel({ provideList, headTitle }: Props) {
  // Read before the early return below, because hooks must run in the same order on every render.
  const counts = useSelector(({ userCenter }: StoreState) => userCenter.provideMember);
  if (!Array.isArray(provideList) || !provideList.length) return null;
  return (
    <Card title={headTitle || undefined}>
      {counts ? (
        <View style={styles.tiles}>
          {provideList.map((counter) => {
            // A count of 12 with the unit `pcs` gives `12 pcs`. Without a unit, `trim` removes the
            // space left at the end, and a key without a count shows 0.
            const count = `${counts[counter.key] ?? 0} ${counter.unit ?? ''}`.trim();
            return (
              <Press
                key={counter.key}
                aria-label={`${counter.title} ${count}`}
                onPress={() => open(counter)}
                style={styles.tile}
              >
                <View style={styles.name}>
                  <Iconfont name={icons[counter.key] ?? 'myclient'} size={18} color={Colors.primary5} />
                  <Text style={styles.title}>{counter.title}</Text>
                </View>
                <Text style={type.title}>{count}</Text>
              </Press>
            );
          })}
        </View>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  tile: {
    flexGrow: 1,
    flexBasis: '40%',
    gap: space.xs,
    padding: space.m,
    borderRadius: 12,
    backgroundColor: Colors.bg1,
  },
  name: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { ...type.note, flex: 1 },
});
