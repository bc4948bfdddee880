import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { StoreState } from '#/core/store/types';
import type { Counter } from '#/features/company';
import { openProvideItem } from './cloudPages';

const noItems: Counter[] = [];

type Props = { icon: string; title: string; keys: string[] };

/**
 * Shows figures of the company, such as its number of customers. A tap opens a figure's page in the cloud. Shows
 * nothing if there are none.
 */
export function ProvideBlock({ icon, title, keys }: Props) {
  const list = useSelector(({ app }: StoreState): Counter[] => app.homeData?.userCenters?.list ?? noItems);
  const counters = useSelector(({ userCenter }: StoreState) => userCenter.provideMember);
  const items = list.filter(({ key }) => keys.includes(key));
  if (!items.length) return null;
  return (
    <Card>
      <View style={styles.head}>
        <IconTile name={icon} size={32} />
        <Text role="heading" style={type.header}>
          {title}
        </Text>
      </View>
      <View style={styles.cells}>
        {items.map((item) => {
          const count = `${counters?.[item.key] ?? 0}`;
          const unit = item.unit ?? '';
          return (
            <Press
              key={item.key}
              aria-label={`${item.title} ${count} ${unit}`.trim()}
              onPress={() => openProvideItem(item)}
              style={styles.cell}
            >
              <Text style={type.figure}>
                {count}
                {unit ? <Text style={type.text}> {unit}</Text> : null}
              </Text>
              <Text style={type.note}>{item.title}</Text>
            </Press>
          );
        })}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  cells: { flexDirection: 'row', gap: space.m },
  cell: { flex: 1, padding: space.m, borderRadius: 12, backgroundColor: Colors.bg1 },
});
